#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Predicts how often players will win a level, given how often an AI wins it. Real models learn that from games. Here
// it is calculated: the more colours, goals and obstacles there are, the more moves players overlook.
class WinRates : public Service {
public:
    explicit WinRates(Frame &frame);

private:
    static Answer Predict(const Request &request);
};

}
