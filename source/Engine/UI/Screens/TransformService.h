#pragma once

#include "Hostside/Scene/Transform.h"

#include <cstdint>
#include <map>
#include <string>
#include <variant>

namespace Norvex {

// Finds transforms in the scene, such as the counter that rewards fly to, by a number or name.
class TransformService {
public:
    using Usage = std::variant<int32_t, std::string>;

    // Throws an ArgumentError if the usage is already taken.
    void Register(const Usage &usage, Transform &transform);
    // Does nothing if the usage belongs to another transform by now.
    void Unregister(const Usage &usage, const Transform &transform);
    // Returns null if nothing is registered.
    Transform *Get(const Usage &usage) const;
    template <typename T>
    T *Get(const Usage &usage) const {
        return dynamic_cast<T *>(Get(usage));
    }

    static void Describe(TypeDescription<TransformService> type);

private:
    std::map<Usage, Ref<Transform>> elements;
};

}
