#pragma once

#include "Hostside/Scene/Transform.h"

#include <cstdint>
#include <map>
#include <string>
#include <variant>

namespace Norvex {

// Places in the scene that others aim at, such as the counter that rewards fly to, by a number or a name.
class TransformService {
public:
    using Usage = std::variant<int32_t, std::string>;

    // A usage that another one has is an ArgumentError.
    void Register(const Usage &usage, Transform &transform);
    // Leaves one that another has taken.
    void Unregister(const Usage &usage, const Transform &transform);
    // None where there is none.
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
