/*
 * Reads the text of an SVG drawing once from front to back and throws at the first thing it can't
 * accept. A Checker goes from tag to tag, keeps the tags still open and hands path data to
 * CheckPath and colours to CheckColor. Ids are gathered on the way, so a reference holds only
 * after its definition. The checks throw without a place; CheckSvg catches that and puts the line
 * before it, counted up to where the Checker stood.
 */
#include "svg_check.h"

#include <algorithm>
#include <cstring>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

using Text = std::string_view;
constexpr Text space = " \t\r\n";

void SkipNumberGap(Text& data) { data.remove_prefix(std::min(data.find_first_not_of(" \t\r\n,"), data.size())); }

// Stops at the first character that can't belong to the number, so "10-5" gives 10 and -5, and
// "1.5.5" gives 1.5 and .5. On failure only the gap is taken off.
bool TakeNumber(Text& data) {
    SkipNumberGap(data);
    size_t at = 0;
    auto digits = [&] {
        size_t from = at;
        while (at < data.size() && std::isdigit(uint8_t(data[at]))) at++;
        return at - from;
    };
    auto isOne = [&](const char* of) { return at < data.size() && std::strchr(of, data[at]); };
    if (isOne("+-")) at++;
    // Digits on both sides of the point count together: "5." and ".5" pass, "." alone doesn't.
    size_t found = digits();
    if (isOne(".")) at++, found += digits();
    if (!found) return false;
    if (isOne("eE")) {
        at++;
        if (isOne("+-")) at++;
        if (!digits()) return false;
    }
    data.remove_prefix(at);
    return true;
}

// Takes one character, where TakeNumber would take too many: "0110 10" is the flags 0 and 1, then
// 10 and 10.
bool TakeFlag(Text& data) { // of an arc; nothing need stand between two
    SkipNumberGap(data);
    if (!data.starts_with('0') && !data.starts_with('1')) return false;
    data.remove_prefix(1);
    return true;
}

void CheckPath(Text data) {
    constexpr Text commands = "MLHVCSQTAZ";
    // How many numbers each of the commands takes, by the same index: C is at 4 and takes 6.
    constexpr int counts[] = {2, 2, 1, 1, 6, 4, 4, 2, 7, 0};
    Text whole = data;
    auto complain = [&] {
        // What is left of data tells how far reading came. Raised to 20 first, since an unsigned
        // difference would wrap near the start.
        size_t end = whole.size() - data.size(), from = std::max(end, size_t(20)) - 20;
        throw std::runtime_error("the path is broken after \"" + std::string(whole.substr(from, end - from)) + '"');
    };
    SkipNumberGap(data);
    if (!data.starts_with('M') && !data.starts_with('m')) complain();
    while (!data.empty()) {
        size_t which = commands.find(char(std::toupper(uint8_t(data[0]))));
        if (which == Text::npos) complain();
        data.remove_prefix(1);
        do {
            for (int i = 0; i < counts[which]; i++) {
                bool isFlag = commands[which] == 'A' && (i == 3 || i == 4);
                if (!(isFlag ? TakeFlag(data) : TakeNumber(data))) complain();
            }
            SkipNumberGap(data);
        } while (counts[which] && !data.empty() && !std::isalpha(uint8_t(data[0])));
    }
}

class Checker {
public:
    explicit Checker(Text text) : text(text) {}

    void Check() {
        while ((at = text.find('<', at)) != Text::npos) {
            // Comments come before "<!", which would end them at the first ">" inside.
            if (SkipOver("<!--", "-->") || SkipOver("<?", "?>") || SkipOver("<!", ">")) continue;
            Tag();
        }
        if (!open.empty()) throw std::runtime_error("<" + std::string(open.back()) + "> has no end");
    }
    size_t Line() const {
        // Once no tag is left, at is npos and is cut to the size, so a tag without an end is
        // reported on the last line.
        return size_t(std::count(text.begin(), text.begin() + long(std::min(at, text.size())), '\n')) + 1;
    }

private:
    bool SkipOver(Text begin, Text end) {
        if (!text.substr(at).starts_with(begin)) return false;
        size_t found = text.find(end, at);
        if (found == Text::npos) throw std::runtime_error(std::string(begin) + " has no end");
        at = found + end.size();
        return true;
    }
    Text Word() {
        size_t from = at;
        while (at < text.size() && (std::isalnum(uint8_t(text[at])) || std::strchr("-:_", text[at]))) at++;
        return text.substr(from, at - from);
    }
    void Tag() {
        static const std::set<Text> known{"svg",     "g",     "defs",     "path",    "rect",           "circle",
                                          "ellipse", "line",  "polyline", "polygon", "linearGradient", "radialGradient",
                                          "stop",    "title", "desc"};
        bool isEnd = text.substr(++at).starts_with('/');
        if (isEnd) at++;
        auto name = Word();
        if (!known.count(name)) throw std::runtime_error("the renderer knows no <" + std::string(name) + ">");
        if (isEnd) {
            if (open.empty() || open.back() != name)
                throw std::runtime_error("</" + std::string(name) + "> has no beginning");
            open.pop_back();
        } else open.push_back(name);
        while (true) {
            // At the end of the text Attribute then finds no name and throws, which ends the loop.
            at = std::min(text.find_first_not_of(space, at), text.size());
            if (text.substr(at).starts_with("/>")) return at += 2, open.pop_back();
            if (text.substr(at).starts_with('>')) return void(at++);
            Attribute();
        }
    }
    void Attribute() {
        auto name = Word();
        if (name.empty() || !text.substr(at).starts_with("=\"")) throw std::runtime_error("a tag is broken");
        size_t end = text.find('"', at + 2);
        if (end == Text::npos) throw std::runtime_error("a text has no end");
        // at stays before the "=" until the value is checked, so a fault is reported on the line
        // where the name ends.
        auto value = text.substr(at + 2, end - at - 2);
        if (name == "d") CheckPath(value);
        if (name == "id") ids.insert(value);
        if (name == "fill" || name == "stroke" || name == "stop-color") CheckColor(value);
        at = end + 1;
    }
    // Other values, such as colour names, pass unchecked.
    void CheckColor(Text value) const {
        if (value.starts_with("url(#")) {
            // "url(#a)" has 7 characters, so substr(5, 1) leaves "a".
            if (!value.ends_with(')') || !ids.count(value.substr(5, value.size() - 6)))
                throw std::runtime_error(std::string(value) + " isn't defined before it");
        } else if (value.starts_with('#')) {
            bool fits = (value.size() == 4 || value.size() == 7) &&
                        value.find_first_not_of("0123456789abcdefABCDEF", 1) == Text::npos;
            if (!fits) throw std::runtime_error(std::string(value) + " is no colour");
        }
    }

    Text text;
    size_t at = 0;
    // These views, like those in ids, point into the text, which must outlive the Checker.
    std::vector<Text> open;
    std::set<Text> ids;
};

} // namespace

void CheckSvg(std::string_view text) {
    // Stands outside the try, so that the catch can still ask for its line.
    Checker checker(text);
    try {
        checker.Check();
    } catch (const std::exception& error) {
        throw std::runtime_error("line " + std::to_string(checker.Line()) + ": " + error.what());
    }
}
