#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What each device has opted out of, and which privacy policy it has accepted. It takes no token: a player is asked
// before he has an account. The policy's version and the restrictions come from the seed's compliance.json.
//
// A new device counts as having accepted the current policy: players are only asked about changes.
class Compliance : public Service {
public:
    explicit Compliance(Frame &frame);

    // Makes this version the current one, in place of that in compliance.json.
    void PublishPolicy(std::string_view version) { frame.Keep("privacyPolicyVersion", version); }

private:
    Answer Options(const Request &request, const Dictionary &choices);
    Answer Policy(const Request &request, bool isAccepting);

    struct Rules {
        static Rules From(const Seed &seed, const Value &entry);

        std::string policyVersion = "1";
        List restrictions;
    };
    const Rules rules;
};

}
