/*
 * Finds the game's texts by table and key and fills in their arguments. Tables are read at first
 * use into one shared Store, where the selected locale is the index into each entry's list of
 * strings. Get passes the string it finds to Format, which comes back to Get for arguments that
 * are localized themselves. SetLocale and Reload change the Store first and raise OnLocaleChanged
 * last, so listeners already read the new texts. ICU supplies plural rules and sorting.
 */
#include "engine/text/texts.h"

#include <map>
#include <set>

#include <unicode/coll.h>
#include <unicode/plurrule.h>

#include "engine/assets.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/templates.h"

namespace {

namespace fs = std::filesystem;

using Table = std::map<std::string, std::vector<std::string>, std::less<>>;

struct Store {
    fs::path folder;
    std::map<std::string, Table, std::less<>> tables;
    std::set<std::string> missing;
    int locale = 0;
    std::unique_ptr<icu::Collator> order; // of the selected language

    Store() : folder(AssetFolder() / "texts") {}
};

Store& All() {
    static Store store;
    return store;
}

// Find keeps whatever comes back, even after a failure, so a broken file is not read again before
// Reload.
Table ReadTable(std::string_view name) {
    auto file = All().folder / (std::string(name) + ".json");
    Table table;
    Log::Guard(file.string(), [&] { ReadValue(ReadJsonFile(file), table); });
    return table;
}

const std::string* Find(std::string_view table, std::string_view key) {
    auto& store = All();
    auto found = store.tables.find(table);
    if (found == store.tables.end()) found = store.tables.emplace(table, ReadTable(table)).first;
    auto entry = found->second.find(key);
    // An entry with too few strings for the locale counts as missing; no other language stands in
    // for it.
    if (entry != found->second.end() && entry->second.size() > size_t(store.locale))
        return &entry->second[size_t(store.locale)];
    return nullptr;
}

void ReportMissing(std::string_view table, std::string_view key) {
    auto place = std::string(table) + "/" + std::string(key);
    // The set tells whether the place is new, which limits the warning to one until Reload clears
    // it.
    if (All().missing.insert(place).second) Log::Warning("there is no text " + place);
}

icu::Locale LocaleOfLanguage() { return icu::Locale(Texts::Locales()[size_t(Texts::Locale())].c_str()); }

// Which of the language's plural forms a number takes, in the order in which people list them.
size_t PluralForm(double number) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::PluralRules> rules(icu::PluralRules::forLocale(LocaleOfLanguage(), status));
    auto category = rules->select(number);
    size_t form = 0;
    for (auto* earlier : {"zero", "one", "two", "few", "many", "other"}) {
        if (category == earlier) break;
        // Counts only forms the language has. English has "one" and "other": 1 stops at form 0,
        // while 5 passes "one" and gets form 1.
        form += rules->isKeyword(earlier);
    }
    return form;
}

// Drops one written form for each step: "room|rooms" with form 1 loses "room|" and leaves "rooms".
// When fewer forms are written than the language has, the last one serves.
std::string ChooseForm(std::string_view forms, double number) {
    for (size_t form = PluralForm(number); form > 0 && forms.find('|') != forms.npos; form--)
        forms.remove_prefix(forms.find('|') + 1);
    return std::string(forms.substr(0, forms.find('|')));
}

// format: "0", "00", "0.0", "0.#"
std::string FormatNumber(double number, std::string_view format) {
    size_t point = std::min(format.find('.'), format.size());
    // The point itself is no decimal: "0.0" gives 3 - 1 - 1 = 1, and "00", without a point, gives
    // 2 - 2 - 0 = 0.
    int decimals = int(format.size()) - int(point) - (point < format.size());
    auto text = format.ends_with('#') ? NumberText(number, decimals) : FixedText(number, decimals);
    size_t digits = std::min(text.find('.'), text.size());
    // Fills up with zeros before the point: 7 in the format "00" has one digit of two and becomes
    // "07".
    if (digits < point) text.insert(0, point - digits, '0');
    return text;
}

// The arguments that a text asks for, to compare the languages.
std::set<char> ArgumentsOf(std::string_view text) {
    // Only the character after the brace counts, so languages may differ in the forms and formats
    // they write for the same argument.
    std::set<char> arguments;
    for (size_t i = 0; i + 1 < text.size(); i++)
        if (text[i] == '{') arguments.insert(text[i + 1]);
    return arguments;
}

} // namespace

Event<> Texts::OnLocaleChanged;

// The two types contain each other, so the inner text lies behind a pointer. Copies of the
// argument share it, which is why it is const.
TextArgument::TextArgument(LocalizedText text) : localized(std::make_shared<const LocalizedText>(std::move(text))) {}
TextArgument::TextArgument(const TextArgument&) = default;
TextArgument::TextArgument(TextArgument&&) noexcept = default;
TextArgument& TextArgument::operator=(const TextArgument&) = default;
TextArgument& TextArgument::operator=(TextArgument&&) noexcept = default;
TextArgument::~TextArgument() = default;

TextArgument TextArgument::Range(double from, double to) {
    // Keeps the number of the upper end and replaces only the text: Range(9, 20) in "{0}
    // {0|room|rooms}" gives "9–20 rooms". A mark with a number format shows the upper end alone.
    TextArgument range = to;
    if (from != to) range.text = NumberText(from) + "–" + range.text;
    return range;
}

LocalizedText::LocalizedText() = default;
LocalizedText::LocalizedText(std::string table, std::string key, TextArguments arguments)
    : table(std::move(table)), key(std::move(key)), arguments(std::move(arguments)) {}
LocalizedText::LocalizedText(const LocalizedText&) = default;
LocalizedText::LocalizedText(LocalizedText&&) noexcept = default;
LocalizedText& LocalizedText::operator=(const LocalizedText&) = default;
LocalizedText& LocalizedText::operator=(LocalizedText&&) noexcept = default;
LocalizedText::~LocalizedText() = default;

const std::vector<std::string>& Texts::Locales() {
    // The tables list their strings in this order and saved choices are indexes into it, so a new
    // language belongs at the end.
    static const std::vector<std::string> locales{"en", "es"};
    return locales;
}

int Texts::Locale() { return All().locale; }

void Texts::SetLocale(int index) {
    if (index < 0 || size_t(index) >= Locales().size()) throw std::out_of_range("the game has no such language");
    // Choosing the same language again disturbs no listener.
    if (std::exchange(All().locale, index) == index) return;
    // The collator belongs to the old language. It goes before the event, since a listener may
    // sort at once.
    All().order = nullptr;
    OnLocaleChanged.Raise();
}

std::string Texts::Get(std::string_view table, std::string_view key, const TextArguments& arguments) {
    auto* text = Find(table, key);
    if (text) return Format(*text, arguments);
    ReportMissing(table, key);
    return std::string(key);
}

// Loads the table if need be, but does not record a miss as Get does.
bool Texts::Has(std::string_view table, std::string_view key) { return Find(table, key); }

// Works through the text once from left to right. What is filled in is not searched again, so
// braces inside an argument stay as they are.
std::string Texts::Format(std::string_view text, const TextArguments& arguments) {
    std::string result;
    for (;;) {
        size_t open = text.find('{'), close = text.find('}', open);
        // Without an opening brace the search for the closing one starts at npos and fails too, so
        // this one test covers both the end of the marks and a mark that is never closed.
        if (close == text.npos) return result.append(text);
        result.append(text.substr(0, open));
        auto mark = text.substr(open, close + 1 - open), inside = mark.substr(1, mark.size() - 2);
        text.remove_prefix(close + 1);

        // The index is a single digit, so a text reaches arguments 0 to 9. A character before "0"
        // becomes a huge index, and an empty mark gets one past the last; both fail the next test.
        size_t index = inside.empty() ? arguments.size() : size_t(inside[0] - '0');
        if (index >= arguments.size()) {
            result.append(mark); // shows what is missing
            continue;
        }
        // A localized argument ignores the rest of the mark. For a number, "|" as the second
        // character chooses a plural form; any other begins a format, as in "{0:00}".
        auto& argument = arguments[index];
        if (argument.localized) result += argument.localized->Text();
        else if (inside.size() == 1 || !argument.number) result += argument.text;
        else if (inside[1] == '|') result += ChooseForm(inside.substr(2), *argument.number);
        else result += FormatNumber(*argument.number, inside.substr(2));
    }
}

bool Texts::ComesBefore(std::string_view a, std::string_view b) {
    UErrorCode status = U_ZERO_ERROR;
    auto& order = All().order;
    // Built at the first comparison after a change of language and then kept, because creating a
    // collator is slow.
    if (!order) {
        order.reset(icu::Collator::createInstance(LocaleOfLanguage(), status));
        order->setAttribute(UCOL_NUMERIC_COLLATION, UCOL_ON, status);
    }
    // Equal texts answer false, as a sort predicate must.
    return order->compareUTF8({a.data(), int32_t(a.size())}, {b.data(), int32_t(b.size())}, status) == UCOL_LESS;
}

void Texts::SetFolder(fs::path folder) {
    All().folder = std::move(folder);
    Reload();
}

void Texts::Reload() {
    All().tables.clear();
    All().missing.clear();
    // The locale is the same, but listeners have to fetch their texts anew.
    OnLocaleChanged.Raise();
}

std::vector<std::string> Texts::Missing() { return {All().missing.begin(), All().missing.end()}; }

// Reads the files directly, leaving the loaded tables alone. Each string is compared with the
// first language: "Room {0}" beside a translation without {0} is a problem. A file that cannot be
// read becomes one line, and the others are still checked.
std::vector<std::string> Texts::Check() {
    std::vector<std::string> problems;
    for (auto& name : GameFiles::JsonIn(All().folder)) {
        auto file = All().folder / (name + ".json");
        auto complain = [&](const std::string& what) { problems.push_back(file.string() + ": " + what); };
        try {
            auto table = ReadJsonFile(file);
            for (auto& [key, languages] : table.items()) {
                bool isList = languages.is_array() && std::ranges::all_of(languages, &Json::is_string);
                if (!isList || languages.size() != Locales().size()) {
                    complain(key + " is not written in every language");
                    continue;
                }
                auto texts = languages.get<std::vector<std::string>>();
                for (auto& text : texts)
                    if (text.empty() || ArgumentsOf(text) != ArgumentsOf(texts[0]))
                        complain(key + " differs in its arguments, or is empty: \"" + text + "\"");
            }
        } catch (const std::exception& error) {
            complain(error.what());
        }
    }
    return problems;
}

void ReadCustom(const Json& json, LocalizedText& value, JsonForm) {
    auto place = json.is_null() ? "" : json.get<std::string>();
    size_t slash = place.find('/');
    // Cleared first, so that "" and null also drop earlier arguments.
    value = {};
    if (place.empty()) return;
    if (slash == place.npos) throw std::runtime_error("expected a table and a key: \"Popups/ok\"");
    // Splits at the first slash; further ones belong to the key.
    value = {place.substr(0, slash), place.substr(slash + 1)};
    if (!Texts::Has(value.table, value.key)) throw std::runtime_error("there is no text " + place);
}

// Arguments are not written, so a text read back has none.
void WriteCustom(const LocalizedText& value, std::string& out, JsonForm) {
    WriteText(value ? value.table + "/" + value.key : "", out);
}
