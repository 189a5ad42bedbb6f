// Reflection: one REFLECT line lists the fields of a type. From it come JSON reading and
// writing, copies of parts held through their base, the types that data files name, and
// the fields that animations and scripts can reach.
//
//     struct Cell { int x = 0, y = 0; REFLECT(Cell, void, x, y) };
//     class Hurt : public Effect { REFLECT_TYPE(Hurt, Effect, power) ... };
//     enum class Mood { Calm, Fierce };  REFLECT_ENUM(Mood, Calm, Fierce)
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/math.h"
#include "engine/ref.h"

using Json = nlohmann::ordered_json; // who looks into one includes engine/json.h

// Data files are written by people: enumerations by name, and whatever doesn't fit is an
// error. Saved records come from any version of the game: enumerations as numbers, unknown
// members ignored, and a member that cannot be read keeps its default.
enum class JsonForm { Data, Save };

struct TypeInfo;

// What can be done with a value of some type: a number, a text, a list, a record ...
struct ValueType {
    void (*read)(void* value, const Json& json, JsonForm form);
    void (*write)(const void* value, std::string& out, JsonForm form); // appends JSON text
    const TypeInfo& (*record)();                                       // of a reflected record; null for all else
    enum Kind { Other, Float, Int, Bool, Text } kind;
};

struct Field {
    std::string_view name;
    void* (*at)(void* object);
    const ValueType* type;
};

// A method without arguments that data files can call: by an animation, by a button.
struct Method {
    std::string_view name;
    void (*call)(void* object);
};

// A constant: what it refers to are functions, so that nothing has to be made when the game starts.
struct TypeInfo {
    std::string_view name;
    const TypeInfo& (*base)(); // always the first base class, so that both start at one address; or null
    std::span<const Field> fields;
    std::span<const Method> (*methods)(); // null for a type without any
    void* (*create)();                    // null for an abstract type
    void* (*copy)(const void* object);    // null for a type that is not copied
    void (*beforeWrite)(void* object);    // null where the type has no such hook
    void (*afterRead)(void* object);

    const Field* FindField(std::string_view fieldName) const;
    const Method* FindMethod(std::string_view methodName) const;
    const TypeInfo* Base() const { return base ? &base() : nullptr; }
    bool Is(const TypeInfo& other) const;

    static const TypeInfo* Find(std::string_view typeName);
    static bool Register(const TypeInfo& type);
};

// The root of every type that data files name or that is held through its base.
class Polymorphic {
public:
    virtual ~Polymorphic() = default;
    virtual const TypeInfo& GetType() const = 0;
};

template <class T>
concept Reflected = requires { T::Type(); };

template <class T> void ReadValue(const Json& json, T& value, JsonForm form = JsonForm::Data);
template <class T> std::string WriteValue(const T& value, JsonForm form = JsonForm::Data);

void ReadField(const TypeInfo& type, void* object, const std::string& name, const Json& value, JsonForm form);
void ReadFields(const TypeInfo& type, void* object, const Json& json, JsonForm form); // the rest, too, after a mistake
void WriteFields(const TypeInfo& type, const void* object, std::string& out, JsonForm form); // without braces

// JSON text of one value, as WriteValue makes it.
void WriteText(std::string_view text, std::string& out);
void WriteNumber(double number, std::string& out);
void WriteNumber(float number, std::string& out);

// Saved records as text. What cannot be read keeps its default and makes the answer Partly;
// No means that the text is no JSON object at all.
enum class Readable { No, Partly, Whole };
template <class T> std::string ToSaveText(const T& record) { return WriteValue(record, JsonForm::Save); }
template <class T> Readable FromSaveText(const std::string& text, T& record);

// An owned part held through its base. Copying the holder copies the part. Using one that isn't there throws.
template <class T> class Owned {
public:
    using element_type = T;

    Owned() = default;
    explicit Owned(T* part) : part(part) {}
    Owned(const Owned& other) : part(other ? static_cast<T*>(other->GetType().copy(other.part.get())) : nullptr) {}
    Owned(Owned&&) noexcept = default;
    Owned& operator=(Owned other) noexcept {
        part = std::move(other.part);
        return *this;
    }

    T* Get() const { return part.get(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!part) ThrowAbsent<T>();
        return *part;
    }
    explicit operator bool() const { return part != nullptr; }

private:
    std::unique_ptr<T> part;
};

#include "engine/reflect_details.h"

// For a type that stands in a header: a declaration there, the fields in its .cpp, so that not every
// file that sees the type has to compile what its fields can do.
//
//     struct Cell { REFLECTED(Cell) int x = 0, y = 0; };                 REFLECTION(Cell, void, x, y)
//     class Hurt : public Effect { REFLECTED_TYPE(Hurt) ... };           REFLECTION_TYPE(Hurt, Effect, power)
#define REFLECTED(T)               \
public:                            \
    using Self = T;                \
    static const TypeInfo& Type();

#define REFLECTED_TYPE(T)                     \
    REFLECTED(T)                              \
    const TypeInfo& GetType() const override;

#define REFLECTION(T, Base, ...)                                             \
    const TypeInfo& T::Type() { REFLECTION_TYPE_INFO(T, Base, __VA_ARGS__) }

// A type that data files name: a component, a definition, an effect, ...
#define REFLECTION_TYPE(T, Base, ...)                                                 \
    REFLECTION(T, Base, __VA_ARGS__)                                                  \
    const TypeInfo& T::GetType() const { return T::Type(); }                          \
    [[maybe_unused]] static const bool registered##T = TypeInfo::Register(T::Type());

// The same in one place, for types of a single .cpp and for templates.
#define REFLECT(T, Base, ...)                                                    \
public:                                                                          \
    using Self = T;                                                              \
    static const TypeInfo& Type() { REFLECTION_TYPE_INFO(T, Base, __VA_ARGS__) }

#define REFLECT_TYPE(T, Base, ...)                                    \
    REFLECT(T, Base, __VA_ARGS__)                                     \
    const TypeInfo& GetType() const override { return Type(); }       \
    static bool RegisterSelf() { return TypeInfo::Register(Type()); } \
    static inline const bool registered = RegisterSelf();

// Methods that animations and buttons can call by name; public, beside the REFLECT line.
#define REFLECT_METHODS(...)                                                                    \
public:                                                                                         \
    static std::span<const Method> Methods() {                                                  \
        static constexpr Method methods[]{REFLECTION_FOR_EACH(REFLECTION_METHOD, __VA_ARGS__)}; \
        return methods;                                                                         \
    }

// After the enumeration, in the same namespace. One inside a class is listed behind the class.
#define REFLECT_ENUM(T, ...)                                                                                   \
    inline std::span<const reflection::EnumName> EnumNames(T*) {                                               \
        using Self = T;                                                                                        \
        static constexpr reflection::EnumName names[]{REFLECTION_FOR_EACH(REFLECTION_ENUM_NAME, __VA_ARGS__)}; \
        return names;                                                                                          \
    }
