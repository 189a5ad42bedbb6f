/*
 * Reads objects from JSON and writes them back with the help of their TypeInfo. Types register
 * under their names in one map; ReadFields finds the field for each JSON member and leaves the
 * value to the field's own type, while writing appends text directly and builds no JSON tree.
 * Mistakes in data are gathered and thrown together at the end; those in saves are logged and
 * counted in skipped, and reading goes on. The ReadCustom and WriteCustom pairs near the end give
 * rotations, colours and insets their own notation.
 */
#include "engine/reflect.h"

#include <charconv>

#include "engine/inspection.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/palette.h"
#include "engine/text/unicode.h"

namespace {

// Made at the first call, so that a type can register while globals are still being set up. The
// map holds views and pointers, so a TypeInfo and its name must last as long as the program uses
// them.
std::map<std::string_view, const TypeInfo*>& Types() {
    static std::map<std::string_view, const TypeInfo*> types;
    return types;
}

// How many bytes of text at i are one well-formed UTF-8 character; 0 if none are.
int CharacterLength(std::string_view text, size_t i) {
    // Bytes past the end read as 0, so the checks below need no bounds of their own.
    auto byte = [&](size_t k) { return i + k < text.size() ? uint8_t(text[i + k]) : 0u; };
    auto follows = [&](size_t k) { return IsInsideCharacter(char(byte(k))); };
    unsigned first = byte(0), second = byte(1);
    if (first < 0x80) return 1;
    // C0 and C1 are left out: they could only begin a longer spelling of an ASCII character.
    if (first >= 0xC2 && first < 0xE0) return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first < 0xF0) {
        // After E0 a second byte below A0 would be a spelling longer than needed, and after ED one
        // from A0 on would be a surrogate, which UTF-8 doesn't allow.
        if (!follows(1) || !follows(2) || (first == 0xE0 && second < 0xA0) || (first == 0xED && second >= 0xA0))
            return 0;
        return 3;
    }
    if (first >= 0xF0 && first < 0xF5) {
        if (!follows(1) || !follows(2) || !follows(3)) return 0;
        // The same for four bytes: F0 needs at least 90 next, and F4 with 90 or more would lie
        // beyond U+10FFFF.
        return (first == 0xF0 && second < 0x90) || (first == 0xF4 && second >= 0x90) ? 0 : 4;
    }
    return 0;
}

// What can be copied into a JSON string unchanged. Bytes from 0x80 on fail whether char is signed
// or not, and so get checked as UTF-8.
bool IsPlain(char c) { return c >= 0x20 && c < 0x7F && c != '"' && c != '\\'; }

// Gives the fewest digits that read back as the same T. This is why float has its own overload of
// WriteNumber: 0.1f is written as 0.1, but as a double it would be 0.10000000149011612.
template <class T> void WriteShortest(T number, std::string& out) {
    if (!std::isfinite(number)) number = 0; // JSON has no other numbers
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

// Writes the fields of the base first. start is where the first member begins: once out has grown
// beyond it, a comma is due, also between the fields of a base and those of its derived type.
// Names are written unescaped, so they must need no escaping.
void WriteMembers(const TypeInfo& type, const void* object, std::string& out, JsonForm form, size_t start) {
    if (type.base) WriteMembers(type.base(), object, out, form, start);
    for (auto& field : type.fields) {
        if (out.size() > start) out += ',';
        out += '"';
        out += field.name;
        out += "\":";
        field.type->write(field.at(const_cast<void*>(object)), out, form);
    }
}

} // namespace

const TypeInfo* TypeInfo::Find(std::string_view typeName) {
    auto found = Types().find(typeName);
    return found == Types().end() ? nullptr : found->second;
}

// A name must be unique, as Find and the "type" in data go by it; a second type of the same name
// ends the program.
bool TypeInfo::Register(const TypeInfo& type) {
    if (Types().emplace(type.name, &type).second) return true;
    Log::Error("two types are called " + std::string(type.name));
    std::abort();
}

bool TypeInfo::Is(const TypeInfo& other) const { return this == &other || (base && base().Is(other)); }

// A type's own fields come before those of its bases, so they win when names are equal.
const Field* TypeInfo::FindField(std::string_view fieldName) const {
    for (auto& field : fields)
        if (field.name == fieldName) return &field;
    return base ? base().FindField(fieldName) : nullptr;
}

const Method* TypeInfo::FindMethod(std::string_view methodName) const {
    if (methods)
        for (auto& method : methods())
            if (method.name == methodName) return &method;
    return base ? base().FindMethod(methodName) : nullptr;
}

void ReadField(const TypeInfo& type, void* object, const std::string& name, const Json& value, JsonForm form) {
    auto* field = type.FindField(name);
    if (!field) {
        // "type" is meant for Create and is no field. A save may hold fields that the type doesn't
        // have; they are passed over without being counted as skipped.
        if (name == "type" || form == JsonForm::Save) return;
        throw std::runtime_error(std::string(type.name) + " has no field \"" + name + "\"");
    }
    try {
        field->type->read(field->at(object), value, form);
    } catch (const std::exception& error) {
        // For data, Tell throws the mistake again with the field in front, so nested records add
        // up to a path such as "Outer.inner: Inner.size: expected a number". For a save it is
        // logged here and the caller notices nothing.
        reflection::Mistakes mistakes(form);
        mistakes.Add(error.what(), std::string(type.name) + "." + name + ": ");
        mistakes.Tell();
    }
}

// Fields that the JSON doesn't mention keep their values. A mistake in one doesn't stop the others
// or afterRead; what was gathered is thrown at the very end.
void ReadFields(const TypeInfo& type, void* object, const Json& json, JsonForm form) {
    if (!json.is_object()) throw std::runtime_error("expected an object for " + std::string(type.name));
    reflection::Mistakes mistakes(form);
    for (auto& [name, value] : json.items())
        mistakes.Try([&, &name = name, &value = value] { ReadField(type, object, name, value, form); });
    if (type.afterRead) mistakes.Try([&] { type.afterRead(object); });
    if (reflection::inspect && form == JsonForm::Data) mistakes.Try([&] { reflection::inspect(type, object); });
    mistakes.Tell();
}

void WriteFields(const TypeInfo& type, const void* object, std::string& out, JsonForm form) {
    // Comes first, as it may still change the fields that are about to be written.
    if (type.beforeWrite) type.beforeWrite(const_cast<void*>(object));
    // The members go out without braces around them, which is left to the caller.
    WriteMembers(type, object, out, form, out.size());
}

// What is no UTF-8 becomes the replacement character: the text can always be read again.
void WriteText(std::string_view text, std::string& out) {
    out += '"';
    for (size_t i = 0; i < text.size();) {
        // Most texts have nothing special in them.
        size_t plain = i;
        while (i < text.size() && IsPlain(text[i])) i++;
        // Copies a whole run at once instead of byte by byte.
        out.append(text, plain, i - plain);
        if (i == text.size()) break;

        char c = text[i];
        if (c == '"' || c == '\\') (out += '\\') += c;
        else if (c == '\n') out += "\\n";
        else if (uint8_t(c) < 0x20) {
            const char* digits = "0123456789abcdef";
            ((out += "\\u00") += digits[c >> 4]) += digits[c & 15];
        } else if (int length = CharacterLength(text, i)) {
            // Moves on by the whole character and skips the single step at the end of the loop.
            out.append(text, i, size_t(length));
            i += size_t(length);
            continue;
        } else out += "\xEF\xBF\xBD";
        // A bad byte is replaced alone, and the next one gets its own chance to begin a character.
        i++;
    }
    out += '"';
}

void WriteNumber(double number, std::string& out) { WriteShortest(number, out); }
void WriteNumber(float number, std::string& out) { WriteShortest(number, out); }

namespace reflection {

// Takes a name or a number. A number has to fit in 32 bits but isn't compared with the names.
int64_t ReadEnum(const Json& json, std::span<const EnumName> names) {
    if (!json.is_string()) return ReadInteger(json, INT32_MIN, INT32_MAX);
    auto name = json.get<std::string>();
    for (auto& entry : names)
        if (entry.name == name) return entry.value;
    throw std::runtime_error("unknown name \"" + name + "\"");
}

// Empty when no name has the value; the first one when several do.
std::string_view NameOfEnum(std::span<const EnumName> names, int64_t value) {
    for (auto& entry : names)
        if (entry.value == value) return entry.name;
    return {};
}

// Makes an object of the type that the JSON names, provided that it derives from base and can be
// created. Its fields aren't read yet, and the caller has to take over the bare pointer.
void* Create(const Json& json, const TypeInfo& base) {
    // With end() standing for what is no object, one check covers that and a missing "type".
    auto found = json.is_object() ? json.find("type") : json.end();
    if (found == json.end() || !found->is_string())
        throw std::runtime_error("expected an object with the \"type\" of a " + std::string(base.name));
    auto name = found->get<std::string>();
    auto* type = TypeInfo::Find(name);
    if (!type || !type->create || !type->Is(base))
        throw std::runtime_error("\"" + name + "\" is no kind of " + std::string(base.name));
    return type->create();
}

int64_t ReadInteger(const Json& json, int64_t least, uint64_t most) {
    // Asked first, because is_number_integer is also true for unsigned numbers. These are compared
    // with most alone, so least must not be above 0. A value beyond INT64_MAX comes back negative,
    // and a cast to uint64_t restores it.
    if (json.is_number_unsigned()) {
        if (json.get<uint64_t>() <= most) return int64_t(json.get<uint64_t>());
    } else if (json.is_number_integer()) {
        if (json.get<int64_t>() >= least) return json.get<int64_t>();
    } else if (json.is_number_float()) {
        double number = json.get<double>();
        // 3.0 passes as 3, while 3.5 is refused. Below 9e15 a double still holds whole numbers
        // exactly, so the conversion loses nothing.
        if (number == std::floor(number) && number >= double(least) && number <= double(most) &&
            std::abs(number) < 9e15)
            return int64_t(number);
    }
    throw std::runtime_error("expected a whole number in range");
}

double ReadNumber(const Json& json, double limit) {
    if (!json.is_number()) throw std::runtime_error("expected a number");
    double number = json.get<double>();
    // Written as a negation so that NaN, for which comparisons are false, is refused as well.
    if (!(std::abs(number) <= limit)) throw std::runtime_error("number out of range");
    return number;
}

size_t RequireArray(const Json& json, size_t least) {
    if (!json.is_array() || json.size() < least) throw std::runtime_error("expected a list");
    return json.size();
}

// The index isn't checked; it must be below the size that RequireArray returned.
const Json& ItemAt(const Json& array, size_t index) { return array[index]; }

void ForEachMember(const Json& object, const std::function<void(const std::string&, const Json&)>& call) {
    if (!object.is_object()) throw std::runtime_error("expected an object");
    for (auto& [key, value] : object.items()) call(key, value);
}

bool IsNull(const Json& json) { return json.is_null(); }
// Throws for anything but true and false, so 0 and 1 are no substitutes.
bool ReadBool(const Json& json) { return json.get<bool>(); }
std::string ReadText(const Json& json) { return json.get<std::string>(); }

Readable ReadSaveText(const std::string& text, const std::function<void(const Json&)>& read) {
    // The library copies and compares values by recursion, so endless nesting in a damaged text would end the game.
    constexpr int deepest = 100;
    // Counts for one text: the parser's callback below adds to it, and so does Mistakes::Add while
    // the fields are read.
    skipped = 0;
    // Returning false makes the parser discard what lies deeper than the limit and keep the rest.
    auto drop = [](int depth, Json::parse_event_t, const Json&) {
        if (depth <= deepest) return true;
        skipped++;
        return false;
    };
    // The last argument turns exceptions off. Broken text then gives a discarded value, which is
    // no object and ends as Readable::No.
    auto json = Json::parse(text, drop, false);
    if (!json.is_object()) return Readable::No;
    read(json);
    return skipped ? Readable::Partly : Readable::Whole;
}

// Reads into items that lie one after another in memory, knowing just their size: with 12 bytes
// each, item 2 starts at byte 24. The list must have at least count entries. An item that fails
// doesn't stop those after it.
void ReadItems(const Json& list, void* first, size_t count, size_t itemSize, const ValueType& type, JsonForm form) {
    Mistakes mistakes(form);
    for (size_t i = 0; i < count; i++)
        mistakes.Try([&] { type.read(static_cast<char*>(first) + i * itemSize, list[i], form); });
    mistakes.Tell();
}

void WriteItems(const void* first, size_t count, size_t itemSize, const ValueType& type, std::string& out,
                JsonForm form) {
    out += '[';
    for (size_t i = 0; i < count; i++) {
        if (i) out += ',';
        type.write(static_cast<const char*>(first) + i * itemSize, out, form);
    }
    out += ']';
}

// Puts where in front of every line: with "Door: ", the lines "x" and "y" become "Door: x" and
// "Door: y".
std::string Located(std::string_view where, std::string_view mistakes) {
    std::string lines(where);
    for (char c : mistakes) {
        lines += c;
        if (c == '\n') lines += where;
    }
    return lines;
}

// Data mistakes pile up for Tell, one per line. Those of a save are dealt with at once, which
// leaves Tell nothing to throw.
void Mistakes::Add(std::string_view mistakes, std::string_view where) {
    auto lines = Located(where, mistakes);
    if (form == JsonForm::Data) {
        if (!all.empty()) all += '\n';
        all += lines;
    } else {
        skipped++;
        Log::Warning("saved " + lines);
    }
}

void Mistakes::Tell() const {
    if (!all.empty()) throw std::runtime_error(all);
}

// Takes an object with one-letter names or a list. Names that are absent and numbers missing
// beyond least leave their values as they were, so the caller sets defaults first. The values must
// lie next to each other in the order of names.
void ReadFloats(const Json& json, const char* names, float* values, int count, int least) {
    if (json.is_object()) {
        for (int i = 0; i < count; i++)
            if (auto found = json.find(std::string(1, names[i])); found != json.end()) ReadValue(*found, values[i]);
        return;
    }
    RequireArray(json, size_t(least));
    if (json.size() > size_t(count)) throw std::runtime_error("too many numbers");
    for (size_t i = 0; i < json.size(); i++) ReadValue(json[i], values[i]);
}

void WriteFloats(std::string& out, const char* names, const float* values, int count, JsonForm form) {
    // Saves get {"x":1,"y":2} and data gets [1,2]; ReadFloats accepts both.
    bool named = form == JsonForm::Save;
    out += named ? '{' : '[';
    for (int i = 0; i < count; i++) {
        if (i) out += ',';
        if (named) ((out += '"') += names[i]) += "\":";
        WriteNumber(values[i], out);
    }
    out += named ? '}' : ']';
}

} // namespace reflection

void ReadCustom(const Json& json, quat& value, JsonForm) {
    vec3 degrees(0);
    // A single number is a turn about z, the axis that matters in a flat picture; x and y stay 0.
    if (json.is_number()) ReadValue(json, degrees.z);
    else reflection::ReadFloats(json, "xyz", &degrees.x, 3, 3);
    value = quat(glm::radians(degrees));
}

void WriteCustom(const quat& value, std::string& out, JsonForm form) {
    // The angles can differ from those once read, as several sets of angles describe the same
    // rotation.
    vec3 degrees = glm::degrees(glm::eulerAngles(value));
    reflection::WriteFloats(out, "xyz", &degrees.x, 3, form);
}

void ReadCustom(const Json& json, Color& value, JsonForm) {
    if (!json.is_string()) {
        // Set beforehand, because a list of three numbers or an object without "a" doesn't touch
        // it.
        value.a = 1;
        return reflection::ReadFloats(json, "rgba", &value.r, 4, 3);
    }
    auto text = json.get<std::string>();
    uint32_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
    // The whole text must be hex digits, six or eight of them; other texts are names for the
    // palette. A name like "facade" would therefore be read as a number.
    bool isNumber = error == std::errc() && end == text.data() + text.size() && (text.size() == 6 || text.size() == 8);
    // Eight digits end in the opacity: FFC63F80 splits into the colour FFC63F and 80, which is 128
    // / 255 or about 0.5.
    if (!isNumber) value = Palette::Get(text);
    else value = text.size() == 6 ? Color::Hex(number) : Color::Hex(number >> 8, float(number & 255) / 255);
}

void WriteCustom(const Color& value, std::string& out, JsonForm form) {
    reflection::WriteFloats(out, "rgba", &value.r, 4, form);
}

void ReadCustom(const Json& json, Insets& value, JsonForm) {
    if (json.is_number()) {
        ReadValue(json, value.left);
        value.right = value.top = value.bottom = value.left;
        return;
    }
    // A list needs exactly four numbers, in the order left, right, top, bottom.
    if (!json.is_object()) return reflection::ReadFloats(json, "lrtb", &value.left, 4, 4);
    static constexpr std::pair<std::string_view, float Insets::*> sides[]{
        {"left", &Insets::left}, {"right", &Insets::right}, {"top", &Insets::top}, {"bottom", &Insets::bottom}};
    for (auto& [name, number] : json.items()) {
        // Either the full name or its first letter will do; the letters are what WriteCustom puts
        // in a save. Unlike in ReadFloats, an unknown name is an error.
        auto side = std::find_if(std::begin(sides), std::end(sides), [&, &name = name](auto& each) {
            return name == each.first || name == each.first.substr(0, 1);
        });
        if (side == std::end(sides)) throw std::runtime_error("there is no side \"" + name + "\"");
        ReadValue(number, value.*side->second);
    }
}

void WriteCustom(const Insets& value, std::string& out, JsonForm form) {
    reflection::WriteFloats(out, "lrtb", &value.left, 4, form);
}

void ReadCustom(const Json& json, Json& value, JsonForm) { value = json; }
void reflection::WriteJson(const Json& value, std::string& out) {
    // Writes on one line, and replaces invalid UTF-8 where dump would otherwise throw.
    out += value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

// The kinds of values that nearly every record has.
template const ValueType typeOfValue<bool>;
template const ValueType typeOfValue<int>;
template const ValueType typeOfValue<float>;
template const ValueType typeOfValue<std::string>;
template const ValueType typeOfValue<vec2>;
template const ValueType typeOfValue<vec3>;
template const ValueType typeOfValue<Color>;
template const ValueType typeOfValue<std::vector<int>>;
template const ValueType typeOfValue<std::vector<std::string>>;
