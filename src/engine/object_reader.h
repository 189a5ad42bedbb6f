// Makes objects out of data, one at a time, so that a large scene can be built over several
// frames. What is wrong in one field is reported; the rest is built.
#pragma once

#include "engine/object.h"

class ObjectReader {
public:
    // They are asleep until the whole tree stands and is bound. It must stay where it is until then.
    Object& AddChild(Object& parent, const Json& tree);
    void AddChildren(Object& parent, const Json& tree);
    bool ReadNext(); // false when there was nothing left
    void Bind();     // the references

    float Progress() const { return float(done) / float(std::max<size_t>(1, done + open.size())); }

private:
    friend void reflection::BindLater(const Json&, std::function<void(Object&)>);
    struct Branch {
        Object* object;
        const Json* tree;
    };
    struct Unbound {
        Branch branch;
        std::string field;
        std::function<void(Object&)> bind;
    };
    void ReadComponent(const Branch& branch, const std::string& key, const Json& value);

    std::vector<Branch> open; // the next one last
    std::vector<Unbound> unbound;
    size_t done = 0;
};
