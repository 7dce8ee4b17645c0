#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Tells how often players will win a level that a program has played. Real models learn that from games. These
// calculate it: the more there is to watch, the more moves players overlook.
class WinRates : public Service {
public:
    explicit WinRates(Frame &frame);

private:
    static Answer Predict(const Request &request);
};

}
