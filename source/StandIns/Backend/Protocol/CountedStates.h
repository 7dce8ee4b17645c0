#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The first protocol for players' states ("stu"). A state's version counts the operations that have changed it. The
// client sends a wrapper: "u" is the player's tree, of which PlayerStates gets a copy, and "social" is the social
// account. The answers can't carry changes that the backend itself has made.
class CountedStates : public Service {
public:
    explicit CountedStates(Frame &frame);

private:
    Dictionary Update(const Call &call);
    Dictionary OpenPage(const Call &call);
    Dictionary WrapperAt(const std::string &player, int64_t version);
    void Save(const std::string &player, int64_t version, const Dictionary &wrapper);
    // Returns the changes that the call's operation makes to the wrapper, which holds the player's state. Null for an
    // unknown operation.
    List RunOperation(const Call &call, const Dictionary &wrapper);
    List Connect(const Dictionary &account, const Dictionary &wrapper);
};

}
