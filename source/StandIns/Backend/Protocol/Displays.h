#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Keeps what players show to each other: the name "n", the picture "i" and the data "d", by social id, or by client id
// where there is none.
//     "id.refresh"                                       answers with the caller's record
//     "id.name", "id.image", "id.data", "id.setDisplay"  change the caller's record, and answer with it
//     "id.display" {ids}                                 answers with {"d": the records that exist, by id}
class Displays : public Service {
public:
    explicit Displays(Frame &frame);

    // The name, picture and data that the player with this id shows to others; empty if there are none. For the
    // backend's made-up players (People), only the name.
    Dictionary Of(std::string_view id);

private:
    Dictionary Change(const Call &call);
    Dictionary LookUp(const Call &call);
};

}
