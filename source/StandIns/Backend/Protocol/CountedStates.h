#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Answers the first protocol for players' states, "stu", in which a state's version is the number of its changes.
// Unlike PlayerStates, it can't send the client changes that the backend itself has made.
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
