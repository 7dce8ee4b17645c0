#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The game's payment backend, and behind it the provider's checkout. A player sees only his own purchases, and only the
// checkout can complete one.
class Payments : public Service {
public:
    explicit Payments(Frame &frame);

    // How many purchases have been paid, and how many of these have not been handed over.
    int32_t Paid() const;
    int32_t Unconsumed() const;

private:
    // Returns the player in the request's path. Refuses the request if somebody else sent it.
    std::string Owner(const Request &request);
    Answer Open(const Request &request);
    Answer List(const Request &request);
    Answer Consume(const Request &request);
    // Records that a purchase has been paid. Finds the purchase by the id of its checkout, not by its own.
    Answer Complete(const Request &request);
    Dictionary Record(const std::string &player, const std::string &id);
    void Keep(const Dictionary &record);
};

}
