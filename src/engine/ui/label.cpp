#include "engine/ui/label.h"

void Label::DrawGraphic(float) {}
vec2 Label::PreferredSize() const { return vec2(0); }
vec2 Label::CharacterPosition(size_t) const { return vec2(0); }
size_t Label::CharacterAt(vec2) const { return 0; }
int Label::LineCount() const { return 1; }
float Label::ShownSize() const { return size; }
