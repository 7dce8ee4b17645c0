#pragma once

#include "Foundation/Signal.h"
#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// What the phone asks in place of a provider's sign-in: which of the seed's people the player wants to be. It remembers
// the choice for each provider.
struct SignInSheet {
    using Choice = std::optional<People::Person>;

    // Calls back with nullopt after "Cancel", which changes nothing.
    void Ask(Delegate<void(const Choice &)> callback) const;
    Choice Remembered() const;
    void Forget() const;
    // The token that the account service accepts as a proof.
    std::string TokenOf(const People::Person &person) const;

    // The provider's name in the paths of the account service.
    std::string_view provider;
    // The sheet's title, which the player reads.
    std::string_view title;
};

}
