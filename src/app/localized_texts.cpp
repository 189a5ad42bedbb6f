#include "engine/text/localized_label.h"
#include "engine/ui/label.h"

namespace {

// All the words of a dialog in one place, by the names of the objects that show them:
//     "LocalizedTexts": {"texts": {"Title": "Popups/quit_title", "Confirm": "Popups/quit_ok"}}
// A button is named, not the label on it.
class LocalizedTexts : public Component {
    REFLECT_TYPE(LocalizedTexts, Component, texts)

protected:
    void Awake() override {
        for (auto& [name, text] : texts) {
            auto* shown = GetObject().FindBelow(name);
            auto* label = shown ? shown->GetInChildren<Label>(true) : nullptr;
            if (!label) throw std::runtime_error("nothing here shows a text for \"" + name + "\"");
            LocalizedLabel::Show(*label, text);
        }
    }

private:
    std::map<std::string, LocalizedText> texts;
};

} // namespace
