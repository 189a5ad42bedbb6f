// Every word that a player reads, in every language of the game.
// docs/texts.md tells how they are written.
#pragma once

#include <concepts>
#include <filesystem>
#include <memory>
#include <optional>

#include "engine/event.h"
#include "engine/numbers.h"
#include "engine/reflect.h"

struct LocalizedText;

// A number, a text, or a text that changes with the language itself.
class TextArgument {
public:
    template <class T>
        requires std::is_arithmetic_v<T>
    TextArgument(T number) : text(NumberText(number)), number(double(number)) {}
    template <class T>
        requires std::convertible_to<T, std::string_view>
    TextArgument(const T& text) : text(std::string_view(text)) {}
    TextArgument(LocalizedText text);
    TextArgument(const TextArgument&);
    TextArgument(TextArgument&&) noexcept;
    TextArgument& operator=(const TextArgument&);
    TextArgument& operator=(TextArgument&&) noexcept;
    ~TextArgument();

    // "9–20", with the words that go with 20; a single number when both are the same.
    static TextArgument Range(double from, double to);

private:
    friend class Texts;
    std::string text;
    std::optional<double> number;
    std::shared_ptr<const LocalizedText> localized;
};
using TextArguments = std::vector<TextArgument>;

class Texts {
public:
    static const std::vector<std::string>& Locales(); // "en", "es"; players' choices are saved as an index
    static int Locale();
    static void SetLocale(int index);
    static Event<> OnLocaleChanged;

    // The key itself when there is no such text; that is logged once.
    static std::string Get(std::string_view table, std::string_view key, const TextArguments& arguments = {});
    static bool Has(std::string_view table, std::string_view key);
    static std::string Format(std::string_view text, const TextArguments& arguments);

    // As people of the selected language sort: accents beside their letters, "Room 9" before "Room 10".
    static bool ComesBefore(std::string_view a, std::string_view b);

    static void SetFolder(std::filesystem::path folder); // assets/texts unless told otherwise
    static void Reload();                                // after the files have changed
    static std::vector<std::string> Missing();           // what was asked for in vain, as "Table/key"
    static std::vector<std::string> Check();             // reads everything; answers what is wrong, a line each
};

// A text by its place in the tables, with what is to be filled in. In data files "Popups/level",
// where it must exist, or "" for none. LocalizedLabel shows one and keeps it current.
struct LocalizedText {
    std::string table, key;
    TextArguments arguments;

    LocalizedText();
    LocalizedText(std::string table, std::string key, TextArguments arguments = {});
    LocalizedText(const LocalizedText&);
    LocalizedText(LocalizedText&&) noexcept;
    LocalizedText& operator=(const LocalizedText&);
    LocalizedText& operator=(LocalizedText&&) noexcept;
    ~LocalizedText();

    LocalizedText With(TextArguments newArguments) const { return {table, key, std::move(newArguments)}; }
    std::string Text() const { return key.empty() ? "" : Texts::Get(table, key, arguments); }
    explicit operator bool() const { return !key.empty(); }
};
void ReadCustom(const Json& json, LocalizedText& value, JsonForm form);
void WriteCustom(const LocalizedText& value, std::string& out, JsonForm form);
