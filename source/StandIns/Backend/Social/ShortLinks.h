#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Gives players short links that lead on to long ones. Whoever accepts only "text/uri-list" is told the long one
// instead.
class ShortLinks : public Service {
public:
    explicit ShortLinks(Frame &frame);

private:
    Answer Shorten(const Request &request);
    Answer Follow(const Request &request);
};

}
