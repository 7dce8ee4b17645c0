#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Moderates texts. All that it takes offence at is a few words that no baker wants to hear, such as "soggy".
class ProfanityFilter : public Service {
public:
    explicit ProfanityFilter(Frame &frame);

    // The oldest first, each with "reporter", "subject" and "report".
    std::vector<Dictionary> Reports();

private:
    Answer Check(const Request &request);
    Answer Report(std::string_view subject, const Request &request);
};

}
