#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The messages of each club, which only its members write and read.
class ClubChat : public Service {
public:
    static constexpr int32_t PageSize = 100;

    explicit ClubChat(Frame &frame);

private:
    Answer Post(const Request &request);
    // The oldest first: the latest page, or that which follows "lastMessageId".
    Answer Read(const Request &request);
    std::string CallingMember(const Request &request);
};

}
