#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The texts that players keep about themselves at the clubs service, for all to read.
class UserBlobs : public Service {
public:
    explicit UserBlobs(Frame &frame);

private:
    Answer Put(const Request &request);
    // Players who have stored no text are left out.
    Answer Get(const Request &request);
};

}
