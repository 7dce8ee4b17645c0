#pragma once

#include "Game/EventKit/Popups/EventPopup.h"

namespace Tarrowby {

struct BakingChallengePopupConfig : EventPopupConfig {
    BakingChallengePopupConfig() { type = CanvasViewType::TIER_CHALLENGE_POPUP; }
    static void Describe(TypeDescription<BakingChallengePopupConfig> type);

    // Keys of texts.
    std::string title;
    std::string affirmativeKey;
    std::string descriptionKey;
    bool showTimer = false;
};

// Invites the player to the tier challenge.
class BakingChallengePopup final : public BaseEventPopup<BakingChallengePopupConfig> {
public:
    // Leads to the challenge, and ends the sequence of popups, so that none opens on the way.
    void EnterChallenge();

    static void Describe(TypeDescription<BakingChallengePopup> type);
};

}
