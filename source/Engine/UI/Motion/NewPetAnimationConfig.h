#pragma once

#include <string_view>

namespace Norvex {

class INewPetAnimationConfigProvider {
public:
    virtual ~INewPetAnimationConfigProvider() = default;
    virtual bool IsNewPetAnimationActive(std::string_view key) const = 0;
};

// Tells whether the live configuration switches on a pet's new animation.
class NewPetAnimationConfig {
public:
    static bool IsActive(std::string_view key);
};

}
