#pragma once

#include "Foundation/Object.h"

#include <string>
#include <utility>

namespace Foundation {

// Files may refer to objects that are no data assets, such as those of templates. The owner of such objects registers a
// function that returns their identifiers in files:
//
//     static const ObjectNames names([](const Object &object) { return IdentifierOf(object); });
class ObjectNames {
public:
    // A function that returns an object's identifier; empty for objects that it doesn't know.
    using Find = std::string (*)(const Object &object);

    explicit ObjectNames(Find find) : find(find), next(std::exchange(newest, this)) {}

    static std::string Of(const Object &object) {
        std::string name;
        for (const ObjectNames *names = newest; names && name.empty(); names = names->next)
            name = names->find(object);
        return name;
    }

private:
    static inline constinit const ObjectNames *newest = nullptr;

    const Find find;
    const ObjectNames *const next;
};

}

using namespace Foundation;
