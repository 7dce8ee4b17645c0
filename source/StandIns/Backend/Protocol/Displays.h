#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// How players show themselves to each other: a record of the name "n", the picture "i" and the data "d", kept under the
// social id, or the client id where there is none.
//     "id.refresh"                                       the caller's
//     "id.name", "id.image", "id.data", "id.setDisplay"  the same, with what they name changed
//     "id.display" {ids}                                 {"d": those that there are, by id}
class Displays : public Service {
public:
    explicit Displays(Frame &frame);

    // The record of this id; empty if there is none. Made-up players have one with their name.
    Dictionary Of(std::string_view id);

private:
    Dictionary Change(const Call &call);
    Dictionary LookUp(const Call &call);
};

}
