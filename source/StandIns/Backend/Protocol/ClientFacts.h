#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Data that travel with other requests: what a client says of itself (under "h"), and what the backend says of the
// client (under "i").
class ClientFacts : public Service {
public:
    explicit ClientFacts(Frame &frame);

    // The client's last description of itself, or null.
    Dictionary Description(std::string_view player);
    void Describe(std::string_view player, const Dictionary &description);
    // The cohort is sent with the next answer.
    void SetCohort(std::string_view player, const Dictionary &cohort);

private:
    Dictionary TakeDescription(const Call &call);
    Dictionary Inform(const Call &call);
};

}
