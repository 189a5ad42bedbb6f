/*
 * Goes once through a text from left to right, copies marks and plain characters as they are, and
 * wraps each number with its sign and tail in a colour and bold.
 */
#include "perks/marked_numbers.h"

#include <algorithm>

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::string MarkNumbers(std::string_view text, std::string_view color) {
    std::string marked;
    for (size_t at = 0; at < text.size();) {
        if (text[at] == '<') { // a mark may hold digits of its own
            // Without a closing '>' the last index is taken, so the rest of the text is copied
            // unmarked.
            size_t end = std::min(text.find('>', at), text.size() - 1) + 1;
            marked += text.substr(at, end - at);
            at = end;
            continue;
        }
        bool sign = (text[at] == '+' || text[at] == '-') && at + 1 < text.size() && IsDigit(text[at + 1]);
        if (!sign && !IsDigit(text[at])) {
            marked += text[at++];
            continue;
        }
        size_t end = at + 1;
        // A point or comma belongs to the number only before a digit: "1,5" is one number, the
        // full stop after "5." stays outside.
        while (end < text.size() && (IsDigit(text[end]) || ((text[end] == '.' || text[end] == ',') &&
                                                            end + 1 < text.size() && IsDigit(text[end + 1]))))
            end++;
        for (std::string_view tail : {" %", "%", "st", "nd", "rd", "th", ".º", ".ª", ".er"})
            if (text.substr(end).starts_with(tail)) {
                end += tail.size();
                break;
            }
        marked.append("<color=").append(color).append("><b>");
        marked.append(text.substr(at, end - at)).append("</b></color>");
        at = end;
    }
    return marked;
}
