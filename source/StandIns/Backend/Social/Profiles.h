#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What players show of themselves. The backend's made-up players have a profile without ever having sent one.
class Profiles : public Service {
public:
    explicit Profiles(Frame &frame);

    // The profile as clients get it, or null.
    Dictionary ProfileOf(std::string_view player);

private:
    Answer ReadOwn(const std::string &caller, const Request &request);
    Answer Update(const std::string &caller, const Request &request);
    Answer Delete(const std::string &caller, const Request &request);
    Answer ReadOne(const std::string &caller, const Request &request);
    Answer ReadMany(const std::string &caller, const Request &request);

    Dictionary SeededProfile(std::string_view player);
};

}
