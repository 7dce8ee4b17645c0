#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Gives players short links that redirect to long ones. A request that accepts only "text/uri-list" gets the long link
// as its answer instead.
class ShortLinks : public Service {
public:
    explicit ShortLinks(Frame &frame);

private:
    Answer Shorten(const Request &request);
    Answer Follow(const Request &request);
};

}
