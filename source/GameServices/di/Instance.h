#pragma once

#include "Foundation/Types.h"

#include <memory>

namespace gs::di {

// An object whose class was chosen at run time, with that class.
class Instance {
public:
    Instance() = default;
    Instance(std::shared_ptr<void> object, const Type &type) : object(std::move(object)), type(&type) {}
    template <typename T>
    Instance(const std::shared_ptr<T> &given) {
        if (given)
            *this = {std::shared_ptr<void>(given, dynamic_cast<void *>(given.get())), Type::OfObject(*given)};
    }

    explicit operator bool() const { return object != nullptr; }
    const Type &Class() const { return *type; }

    // Returns the object as the wanted class, or null if it isn't one. Virtual bases count, too.
    std::shared_ptr<void> As(const Type &wanted) const;
    template <typename T>
    std::shared_ptr<T> As() const {
        return std::static_pointer_cast<T>(As(Type::Of<T>()));
    }

    bool operator==(const Instance &) const = default;

private:
    std::shared_ptr<void> object;
    const Type *type = nullptr;
};

}
