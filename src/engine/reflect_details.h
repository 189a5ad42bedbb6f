// What the REFLECT lines expand to. Include reflect.h instead.
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <map>
#include <optional>

namespace reflection {

// Declared ahead because typeOfValue and Write need each other: the write function in
// typeOfValue<T> calls Write, and Write hands lists to WriteItems together with the typeOfValue of
// their items. Through that pair, code without templates can handle a value of which it knows no
// more than an address and a ValueType.
template <class T> void Write(const T& value, std::string& out, JsonForm form);

// The type must match exactly: a double, an int64_t or an enumeration is Other, although ReadValue
// and Write can handle them.
template <class T> constexpr ValueType::Kind KindOf() {
    if (std::is_same_v<T, float>) return ValueType::Float;
    if (std::is_same_v<T, int>) return ValueType::Int;
    if (std::is_same_v<T, bool>) return ValueType::Bool;
    if (std::is_same_v<T, std::string>) return ValueType::Text;
    return ValueType::Other;
}

// Hands out the address of Type() without calling it, so the result can stand in a constant. It
// also supplies the base link of a TypeInfo: void has no Type(), so REFLECT(Cell, void, x, y) gets
// a null base.
template <class T> constexpr auto RecordOf() -> const TypeInfo& (*)() {
    if constexpr (Reflected<T>) return &T::Type;
    else return nullptr;
}

} // namespace reflection

// What can be done with a T: one constant for each type.
template <class T> inline const ValueType typeOfValue{
    // The pointer must be the address of a T and nothing else, since the type is lost on the way
    // here and the cast cannot check it.
    [](void* value, const Json& json, JsonForm form) { ReadValue(json, *static_cast<T*>(value), form); },
    [](const void* value, std::string& out, JsonForm form) {
        reflection::Write(*static_cast<const T*>(value), out, form);
    },
    reflection::RecordOf<T>(), reflection::KindOf<T>()};

namespace reflection {

// The member is a template argument rather than a captured value, so the lambda captures nothing
// and turns into the plain function pointer that Field holds. For y of Cell, at(cell) answers
// &cell->y and type is the typeOfValue of int.
template <class T, auto Member> constexpr Field MakeField(std::string_view name) {
    using Value = std::remove_cvref_t<decltype(std::declval<T>().*Member)>;
    // The cast from void* shifts nothing. An object of a derived type can be passed here because a
    // base listed in TypeInfo starts at the same address.
    return {name, [](void* object) -> void* { return &(static_cast<T*>(object)->*Member); }, &typeOfValue<Value>};
}

// The method must be callable without arguments; whatever it returns is dropped.
template <class T, auto Function> constexpr Method MakeMethod(std::string_view name) {
    return {name, [](void* object) { (static_cast<T*>(object)->*Function)(); }};
}

// Methods is looked up as a member, so a class without a REFLECT_METHODS line of its own gets the
// list of its base, while one that has the line hides the base's list.
template <class T> constexpr auto MethodsOf() -> std::span<const Method> (*)() {
    if constexpr (requires { T::Methods(); }) return &T::Methods;
    else return nullptr;
}

// An abstract class is not default constructible and so gets null, as does a class whose
// constructor needs arguments. The object comes from a plain new, so whoever calls this has to
// take ownership, as Owned does.
template <class T> constexpr auto Creator() -> void* (*)() {
    if constexpr (std::is_default_constructible_v<T>) return [] { return static_cast<void*>(new T); };
    else return nullptr;
}

// Makes a copy of the full type T. Owned calls it through GetType(), so a part held through its
// base is copied with all its derived members. A member that cannot be copied, such as a
// std::unique_ptr, makes this null.
template <class T> constexpr auto Copier() -> void* (*)(const void*) {
    if constexpr (std::is_copy_constructible_v<T>)
        return [](const void* object) { return static_cast<void*>(new T(*static_cast<const T*>(object))); };
    else return nullptr;
}

// void BeforeWrite() brings a record's saved members up to date; void AfterRead() uses them.
template <class T> constexpr auto BeforeWrite() -> void (*)(void*) {
    // The hook is found by its name: an inherited one counts too, while one that is private or
    // needs arguments gives null without any message from the compiler.
    if constexpr (requires(T& object) { object.BeforeWrite(); })
        return [](void* object) { static_cast<T*>(object)->BeforeWrite(); };
    else return nullptr;
}
template <class T> constexpr auto AfterRead() -> void (*)(void*) {
    if constexpr (requires(T& object) { object.AfterRead(); })
        return [](void* object) { static_cast<T*>(object)->AfterRead(); };
    else return nullptr;
}

// Whether every member of a plain record is listed: it takes as many initial values as it has members, its base
// counting as one. Says "static constexpr size_t unlisted = 2;" for members that are meant to be left out.
template <size_t> struct Anything {
    // Declared without a body, since it is used just inside a requires expression, where nothing
    // runs. It claims to turn into whatever type a member has.
    template <class T> operator T() const;
};
// Asks whether T{a, b, ...} compiles with as many values as there are indices; the indices
// themselves serve no other purpose.
template <class T, size_t... I> constexpr bool TakesValues(std::index_sequence<I...>) {
    return requires { T{Anything<I>{}...}; };
}
// A pointer to an inherited member carries the class that declares it: if x stands in Base,
// &Derived::x is of type int Base::*, so Owner is Base and the answer for Derived is false.
template <class T, class Owner, class Value> constexpr bool IsOwn(Value Owner::*) { return std::is_same_v<T, Owner>; }
constexpr size_t Count(std::initializer_list<bool> each) { return size_t(std::count(each.begin(), each.end(), true)); }
template <class T> constexpr size_t Unlisted() {
    if constexpr (requires { T::unlisted; }) return T::unlisted;
    else return 0;
}
// The count is exact if T takes that many initial values but not one more. Cell with x and y
// listed takes two and refuses three. Add a z without listing it and three are accepted, so the
// assertion in REFLECTION_TYPE_INFO fails. Types that aren't aggregates, for instance those with
// virtual functions or constructors, pass unchecked.
template <class T, size_t own, bool isDerived> constexpr bool ListsAll() {
    if constexpr (!std::is_aggregate_v<T>) return true;
    else {
        constexpr size_t members = own + isDerived + Unlisted<T>();
        return TakesValues<T>(std::make_index_sequence<members>()) &&
               !TakesValues<T>(std::make_index_sequence<members + 1>());
    }
}

struct EnumName {
    std::string_view name;
    int64_t value;
};
int64_t ReadEnum(const Json& json, std::span<const EnumName> names);         // a name or a number
std::string_view NameOfEnum(std::span<const EnumName> names, int64_t value); // "" when it has none

void* Create(const Json& json, const TypeInfo& base); // of the type that stands there; its fields aren't read yet
// The lower bound is signed and the upper one unsigned, so that one function can be given the
// range of any integer type up to 64 bits.
int64_t ReadInteger(const Json& json, int64_t least, uint64_t most);
double ReadNumber(const Json& json, double limit);
size_t RequireArray(const Json& json, size_t least = 0); // answers its length
const Json& ItemAt(const Json& array, size_t index);
void ForEachMember(const Json& object, const std::function<void(const std::string& key, const Json& value)>& call);
void WriteJson(const Json& value, std::string& out);
// Json is just forward-declared here, so templates in this header cannot look into one. Even a
// test for null has to go through a function defined where the full type is known.
bool IsNull(const Json& json);
bool ReadBool(const Json& json);
std::string ReadText(const Json& json);
Readable ReadSaveText(const std::string& text, const std::function<void(const Json&)>& read);
// The items must already exist, itemSize bytes apart, and type must belong to exactly their type:
// callers resize the list first and pass sizeof value[0].
void ReadItems(const Json& list, void* first, size_t count, size_t itemSize, const ValueType& type, JsonForm form);
void WriteItems(const void* first, size_t count, size_t itemSize, const ValueType& type, std::string& out,
                JsonForm form);

// Reading goes on after a mistake. Of a save it is told and counted at once; data tell all in the end, a line each.
class Mistakes {
public:
    explicit Mistakes(JsonForm form) : form(form) {}

    // Catches what derives from std::exception; anything else passes through. After the last Try
    // the caller has to call Tell, or the mistakes gathered from data would go unnoticed.
    template <class Read> bool Try(const Read& read) {
        try {
            read();
            return true;
        } catch (const std::exception& error) {
            Add(error.what());
            return false;
        }
    }
    void Add(std::string_view mistakes, std::string_view where = {});
    void Tell() const; // throws them

private:
    JsonForm form;
    std::string all;
};
std::string Located(std::string_view where, std::string_view mistakes); // where stands before each line then
inline int skipped = 0;                                                 // mistakes in the save that is being read

template <class T> constexpr bool isVector = false;
template <class T> constexpr bool isVector<std::vector<T>> = true;
template <class T> constexpr bool isMap = false;
// The keys have to be std::string, because they become the member names of a JSON object.
template <class T, class Order> constexpr bool isMap<std::map<std::string, T, Order>> = true;
template <class T> constexpr bool isOptional = false;
template <class T> constexpr bool isOptional<std::optional<T>> = true;
// Records that others share. Definitions are referred to by path instead.
template <class T> constexpr bool isSharedRecord = false;
// A pointer to a const record or to a Polymorphic type is left out, so it needs a ReadCustom and
// WriteCustom of its own. T must be complete here for the base class test.
template <Reflected T>
    requires(!std::is_const_v<T> && !std::is_base_of_v<Polymorphic, T>)
constexpr bool isSharedRecord<std::shared_ptr<T>> = true;
template <class T> constexpr bool isArray = false;
template <class T, size_t N> constexpr bool isArray<std::array<T, N>> = true;

// One letter in names for each of the count floats, which must lie one behind the other: callers
// pass the address of x and rely on y, z and w following it.
void ReadFloats(const Json& json, const char* names, float* values, int count, int least);
void WriteFloats(std::string& out, const char* names, const float* values, int count, JsonForm form);

} // namespace reflection

// The null pointer is never followed; its type picks the overload. EnumNames is found through the
// namespace of the enumeration, which is why REFLECT_ENUM has to stand in that namespace.
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires { EnumNames(static_cast<T*>(nullptr)); };

template <NamedEnum T> std::string_view NameOf(T value) {
    return reflection::NameOfEnum(EnumNames(static_cast<T*>(nullptr)), int64_t(value));
}
// The spelling must match exactly, including upper and lower case. An unknown name gives an empty
// optional, not an exception.
template <NamedEnum T> std::optional<T> FromName(std::string_view name) {
    for (auto& entry : EnumNames(static_cast<T*>(nullptr)))
        if (entry.name == name) return T(entry.value);
    return {};
}

// A type with a form of its own in JSON has ReadCustom and WriteCustom beside it.
inline void ReadCustom(const Json& json, vec2& value, JsonForm) { reflection::ReadFloats(json, "xy", &value.x, 2, 2); }
inline void ReadCustom(const Json& json, vec3& value, JsonForm) { reflection::ReadFloats(json, "xyz", &value.x, 3, 2); }
inline void ReadCustom(const Json& json, vec4& value, JsonForm) {
    reflection::ReadFloats(json, "xyzw", &value.x, 4, 4);
}
// Read as floats and then cut to whole numbers towards zero, so 2.9 becomes 2. The clamp comes
// before the conversion because a float beyond the range of int has no defined result: 5e9 ends as
// 1000000. Within these limits a float holds each whole number exactly.
inline void ReadCustom(const Json& json, ivec2& value, JsonForm) {
    vec2 numbers{0};
    reflection::ReadFloats(json, "xy", &numbers.x, 2, 2);
    value = glm::clamp(numbers, vec2(-1e6f), vec2(1e6f));
}
inline void WriteCustom(const ivec2& value, std::string& out, JsonForm form) {
    vec2 numbers = value;
    reflection::WriteFloats(out, "xy", &numbers.x, 2, form);
}
inline void WriteCustom(const vec2& value, std::string& out, JsonForm form) {
    reflection::WriteFloats(out, "xy", &value.x, 2, form);
}
inline void WriteCustom(const vec3& value, std::string& out, JsonForm form) {
    reflection::WriteFloats(out, "xyz", &value.x, 3, form);
}
inline void WriteCustom(const vec4& value, std::string& out, JsonForm form) {
    reflection::WriteFloats(out, "xyzw", &value.x, 4, form);
}
// Angles in degrees around x, y and z; a single number turns around z.
void ReadCustom(const Json& json, quat& value, JsonForm);
void WriteCustom(const quat& value, std::string& out, JsonForm);
// "FFC63F" or "FFC63F80", a name from the palette, or numbers from 0 to 1.
void ReadCustom(const Json& json, Color& value, JsonForm);
void WriteCustom(const Color& value, std::string& out, JsonForm);
// One number for all sides, or left, right, top, bottom.
void ReadCustom(const Json& json, Insets& value, JsonForm);
void WriteCustom(const Insets& value, std::string& out, JsonForm);
// Needs no constraint like the one on WriteCustom below: a reference that isn't const cannot bind
// to a temporary Json made from some other type.
void ReadCustom(const Json& json, Json& value, JsonForm);
template <std::same_as<Json> T> // nothing that merely turns into one
void WriteCustom(const T& value, std::string& out, JsonForm) {
    reflection::WriteJson(value, out);
}

// Null empties the holder. Otherwise the new part is put in place before its fields are read, so
// after a mistake in a field the holder still has the part. The fields come from GetType() of the
// part, not from T, so those of the derived type are read as well.
template <class T> void ReadCustom(const Json& json, Owned<T>& value, JsonForm form) {
    value = Owned<T>(reflection::IsNull(json) ? nullptr : static_cast<T*>(reflection::Create(json, T::Type())));
    if (value) ReadFields(value->GetType(), value.Get(), json, form);
}
template <class T> void WriteCustom(const Owned<T>& value, std::string& out, JsonForm form) {
    if (!value) {
        out += "null";
        return;
    }
    out += "{\"type\":";
    WriteText(value->GetType().name, out);
    size_t start = out.size();
    out += ',';
    WriteFields(value->GetType(), value.Get(), out, form);
    // A type that writes no fields would leave a comma before the brace. Nothing was added if out
    // has grown by just that comma since start, and taking it away gives {"type":"Hurt"}.
    if (out.size() == start + 1) out.pop_back();
    out += '}';
}

// The branch is chosen when compiling, and the order matters: a ReadCustom wins over the general
// treatment of a type. Containers call back into ReadValue for their items, directly or through
// typeOfValue. Write has to keep to the same forms, or what it writes could not be read again.
template <class T> void ReadValue(const Json& json, T& value, JsonForm form) {
    using namespace reflection;
    if constexpr (requires { ReadCustom(json, value, form); }) ReadCustom(json, value, form);
    else if constexpr (Reflected<T>) ReadFields(T::Type(), &value, json, form);
    else if constexpr (isVector<T>) {
        // Throws before the list is touched, so if the JSON is no array the old items stay.
        size_t count = RequireArray(json);
        // Without this, resize would keep old items, and members that the JSON leaves out would
        // show their former values.
        value.clear();
        value.resize(count); // at once: references in the items are bound later, where they stand
        // This list packs its items into bits, so they have no addresses to pass to ReadItems.
        // Here the first mistake ends the reading.
        if constexpr (std::is_same_v<T, std::vector<bool>>)
            for (size_t i = 0; i < count; i++) value[i] = ReadBool(ItemAt(json, i));
        else try {
                ReadItems(json, value.data(), count, sizeof value[0], typeOfValue<typename T::value_type>, form);
            } catch (...) {
                // Holders that got no part are dropped before the exception goes on: if the second
                // of three effects cannot be made, two remain. Without a mistake nothing is
                // erased.
                if constexpr (requires { typename T::value_type::element_type; }) // a list has no gaps
                    std::erase_if(value, [](auto& item) { return !item; });
                throw;
            }
    } else if constexpr (isArray<T>) {
        // Items beyond the size of the array are ignored, and places for which the JSON has no
        // item keep what they held: of six numbers an array of four takes the first four, and of
        // two it changes the first two.
        size_t count = std::min(value.size(), RequireArray(json));
        ReadItems(json, value.data(), count, sizeof value[0], typeOfValue<typename T::value_type>, form);
    } else if constexpr (isMap<T>) {
        value.clear();
        Mistakes mistakes(form);
        ForEachMember(json, [&](const std::string& key, const Json& item) {
            // value[key] makes the entry before it is read, so a key whose value cannot be read is
            // still in the map afterwards.
            mistakes.Try([&] { ReadValue(item, value[key], form); });
        });
        mistakes.Tell();
    } else if constexpr (isSharedRecord<T>) {
        // Always a new record, never the old one written over, since others may still hold that.
        value = IsNull(json) ? nullptr : std::make_shared<typename T::element_type>();
        if (value) ReadValue(json, *value, form);
    } else if constexpr (isOptional<T>) {
        value.reset();
        if (!IsNull(json)) ReadValue(json, value.emplace(), form);
    } else if constexpr (NamedEnum<T>) {
        // Enumerations without names take a number instead. Further down, bool is asked for before
        // the integers because it counts as an integral type too. The last branch assigns a text,
        // so a type that fits nowhere and takes no std::string does not compile.
        value = T(ReadEnum(json, EnumNames(static_cast<T*>(nullptr))));
    } else if constexpr (std::is_enum_v<T>) value = T(ReadInteger(json, INT32_MIN, INT32_MAX));
    else if constexpr (std::is_same_v<T, bool>) value = ReadBool(json);
    else if constexpr (std::is_integral_v<T>)
        value = T(ReadInteger(json, int64_t(std::numeric_limits<T>::min()), uint64_t(std::numeric_limits<T>::max())));
    else if constexpr (std::is_floating_point_v<T>) value = T(ReadNumber(json, double(std::numeric_limits<T>::max())));
    else value = ReadText(json);
}

namespace reflection {

template <class T> void Write(const T& value, std::string& out, JsonForm form) {
    if constexpr (requires { WriteCustom(value, out, form); }) WriteCustom(value, out, form);
    else if constexpr (Reflected<T>) {
        out += '{';
        WriteFields(T::Type(), &value, out, form);
        out += '}';
    } else if constexpr (std::is_same_v<T, std::vector<bool>>) {
        out += '[';
        for (size_t i = 0; i < value.size(); i++) (out += i ? "," : "") += value[i] ? "true" : "false";
        out += ']';
    } else if constexpr (isVector<T> || isArray<T>) {
        WriteItems(value.data(), value.size(), sizeof value[0], typeOfValue<typename T::value_type>, out, form);
    } else if constexpr (isMap<T>) {
        out += '{';
        for (auto& [key, item] : value) {
            // Tells the first entry from later ones: a finished JSON value never ends with an
            // opening brace, so one at the end of out can only be the brace written above.
            if (out.back() != '{') out += ',';
            WriteText(key, out);
            out += ':';
            Write(item, out, form);
        }
        out += '}';
    } else if constexpr (isOptional<T> || isSharedRecord<T>) {
        using Value = std::remove_cvref_t<decltype(*value)>;
        if (value) Write(*value, out, form);
        else if (Reflected<Value> && form == JsonForm::Save) { // saves know no absent record, only an empty one
            // Made once for each type and then reused. Read back, such a holder is no longer empty
            // but holds a record with default values. Since the form is tested at run time, this
            // line is compiled for other values too, so the type inside must be default
            // constructible.
            static const std::string defaults = WriteValue(Value(), form);
            out += defaults;
        } else out += "null";
    } else if constexpr (std::is_enum_v<T>) {
        // Mood::Fierce is written as "Fierce" in data and as 1 in a save; a value without a name
        // becomes a number in both. Reordering the enumerators, or inserting one in the middle,
        // therefore changes what existing saves mean.
        if constexpr (NamedEnum<T>) {
            auto name = form == JsonForm::Data ? NameOf(value) : std::string_view();
            if (!name.empty()) return WriteText(name, out);
        }
        out += std::to_string(int64_t(value));
    } else if constexpr (std::is_same_v<T, bool>) out += value ? "true" : "false";
    else if constexpr (std::is_integral_v<T>) out += std::to_string(value);
    else if constexpr (std::is_floating_point_v<T>) WriteNumber(value, out);
    else WriteText(value, out);
}

} // namespace reflection

template <class T> std::string WriteValue(const T& value, JsonForm form) {
    std::string out;
    reflection::Write(value, out, form);
    return out;
}

// The record is filled in place, not replaced, so it should arrive with its defaults: they are
// what remains where a member cannot be read.
template <class T> Readable FromSaveText(const std::string& text, T& record) {
    return reflection::ReadSaveText(text, [&](const Json& json) { ReadValue(json, record, JsonForm::Save); });
}

// Compiled once, in reflect.cpp.
extern template const ValueType typeOfValue<bool>;
extern template const ValueType typeOfValue<int>;
extern template const ValueType typeOfValue<float>;
extern template const ValueType typeOfValue<std::string>;
extern template const ValueType typeOfValue<vec2>;
extern template const ValueType typeOfValue<vec3>;
extern template const ValueType typeOfValue<Color>;
extern template const ValueType typeOfValue<std::vector<int>>;
extern template const ValueType typeOfValue<std::vector<std::string>>;

// Becomes the body of Type(), where the class is already complete and can be asked about its
// constructors and hooks. The empty Field at the end keeps the array from having no elements when
// nothing is listed; the span leaves it out. With two own fields, fields has three entries and 2 +
// 1 < 3 is false; an inherited name among them makes own smaller, which shows that there is a
// base.
#define REFLECTION_TYPE_INFO(T, Base, ...)                                                                \
    static constexpr Field fields[]{REFLECTION_FOR_EACH(REFLECTION_FIELD, __VA_ARGS__) Field{}};          \
    constexpr size_t own = reflection::Count({REFLECTION_FOR_EACH(REFLECTION_OWN, __VA_ARGS__) false});   \
    static_assert(reflection::ListsAll<T, own, (own + 1 < std::size(fields)) || !std::is_void_v<Base>>(), \
                  #T " has members that aren't listed");                                                  \
    static constexpr TypeInfo type{#T,                                                                    \
                                   reflection::RecordOf<Base>(),                                          \
                                   std::span(fields, std::size(fields) - 1), /* without the empty one */  \
                                   reflection::MethodsOf<T>(),                                            \
                                   reflection::Creator<T>(),                                              \
                                   reflection::Copier<T>(),                                               \
                                   reflection::BeforeWrite<T>(),                                          \
                                   reflection::AfterRead<T>()};                                           \
    return type;

// Expands macro(x) for each x. Four rounds of rescanning reach 256 names.
#define REFLECTION_FIELD(member) reflection::MakeField<Self, &Self::member>(#member),
// Self stands for the class because these macros receive nothing but the member's name. Each entry
// brings its own comma, which is why the lists in REFLECTION_TYPE_INFO close with a Field{} or a
// false.
#define REFLECTION_OWN(member) reflection::IsOwn<Self>(&Self::member),
#define REFLECTION_METHOD(method) reflection::MakeMethod<Self, &Self::method>(#method),
#define REFLECTION_ENUM_NAME(member) reflection::EnumName{#member, int64_t(Self::member)},
// An empty list expands to nothing, so a type without fields can be reflected as well.
#define REFLECTION_FOR_EACH(macro, ...) __VA_OPT__(REFLECTION_SCAN(REFLECTION_STEP(macro, __VA_ARGS__)))
// A macro is not expanded again within itself. So the step leaves REFLECTION_AGAIN () behind,
// which isn't yet a call when it is scanned; the next scan turns it into REFLECTION_STEP with the
// remaining names. For x, y the first step gives macro(x) REFLECTION_AGAIN ()(macro, y), the next
// macro(y), and there __VA_OPT__ ends it.
#define REFLECTION_STEP(macro, first, ...)                                          \
    macro(first) __VA_OPT__(REFLECTION_AGAIN REFLECTION_PARENS(macro, __VA_ARGS__))
#define REFLECTION_AGAIN() REFLECTION_STEP
#define REFLECTION_PARENS ()
// The levels change nothing in their arguments; what counts is that each has them scanned again,
// which takes the list one step further. If names outnumber the scans, an unexpanded
// REFLECTION_AGAIN remains and compiling fails.
#define REFLECTION_SCAN(...) REFLECTION_SCAN3(REFLECTION_SCAN3(REFLECTION_SCAN3(REFLECTION_SCAN3(__VA_ARGS__))))
#define REFLECTION_SCAN3(...) REFLECTION_SCAN2(REFLECTION_SCAN2(REFLECTION_SCAN2(REFLECTION_SCAN2(__VA_ARGS__))))
#define REFLECTION_SCAN2(...) REFLECTION_SCAN1(REFLECTION_SCAN1(REFLECTION_SCAN1(REFLECTION_SCAN1(__VA_ARGS__))))
#define REFLECTION_SCAN1(...) __VA_ARGS__
