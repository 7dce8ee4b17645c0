#pragma once

#include "Foundation/Signal.h"
#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// Replaces a provider's sign-in: asks which of some made-up people the player wants to be. Remembers the choice for
// each provider.
struct SignInSheet {
    using Choice = std::optional<People::Person>;

    // Asks who the player wants to be. After "Cancel", the callback gets nullopt, and Remembered() stays as it was.
    void Ask(Delegate<void(const Choice &)> callback) const;
    Choice Remembered() const;
    void Forget() const;
    // The token that the account service accepts as a proof.
    std::string TokenOf(const People::Person &person) const;

    // The provider's name in the paths of the account service.
    std::string_view provider;
    std::string_view title;
};

}
