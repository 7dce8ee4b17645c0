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
    // Answers with up to PageSize messages, the oldest first: those that follow "lastMessageId" or, without that, the
    // latest ones.
    Answer Read(const Request &request);
    std::string CallingMember(const Request &request);
};

}
