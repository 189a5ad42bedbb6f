// The kinds of values that nearly every record has. They aren't compiled in reflect.cpp: where JSON is
// known as a whole, texts and lists would turn into it on their way out.
#include "engine/reflect.h"

template const ValueType& TypeOfValue<bool>();
template const ValueType& TypeOfValue<int>();
template const ValueType& TypeOfValue<float>();
template const ValueType& TypeOfValue<std::string>();
template const ValueType& TypeOfValue<vec2>();
template const ValueType& TypeOfValue<vec3>();
template const ValueType& TypeOfValue<Color>();
template const ValueType& TypeOfValue<std::vector<int>>();
template const ValueType& TypeOfValue<std::vector<std::string>>();
