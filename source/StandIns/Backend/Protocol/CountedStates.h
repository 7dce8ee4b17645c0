#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The first version of the state protocol ("stu"), in which a version counts the client's operations. Its tree is a
// wrapper with the player's tree under "u", which PlayerStates holds too, and their social account under "social". Its
// answers have no place for changes of the backend's own.
class CountedStates : public Service {
public:
    explicit CountedStates(Frame &frame);

private:
    Dictionary Update(const Call &call);
    Dictionary OpenPage(const Call &call);
    Dictionary WrapperAt(const std::string &player, int64_t version);
    void Save(const std::string &player, int64_t version, const Dictionary &wrapper);
    // The delta that the operation makes to the wrapper; null for an unknown operation.
    List RunOperation(const Call &call, const Dictionary &wrapper);
    List Connect(const Dictionary &account, const Dictionary &wrapper);
};

}
