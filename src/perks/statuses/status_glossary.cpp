#include "perks/statuses/status_glossary.h"

#include "perks/statuses/status_effect.h"

// As a word of its own; letters beyond ASCII count as such.
static size_t FindWord(const std::string& text, const std::string& word) {
    auto isLetter = [&](size_t at) { return at < text.size() && (std::isalpha(uint8_t(text[at])) || text[at] < 0); };
    for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1))
        if (!isLetter(at - 1) && !isLetter(at + word.size())) return at;
    return text.npos;
}

std::string ExplainStatuses(const std::string& text) {
    std::map<size_t, std::string> meanings; // by the place of the name in the text
    for (auto& status : Definitions::Folder<StatusEffect>("Statuses")) {
        auto name = status->Name();
        size_t at = name.empty() ? text.npos : FindWord(text, name);
        if (at != text.npos) meanings.try_emplace(at, "<color=Number>" + name + "</color>: " + status->Summary());
    }
    std::string lines;
    for (auto& [at, meaning] : meanings) lines += (lines.empty() ? "" : "\n") + meaning;
    return lines;
}
