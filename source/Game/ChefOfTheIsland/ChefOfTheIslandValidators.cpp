/*
 * Decides whether the popups about island scores may open. Every validator here first requires the
 * player to have reached the starting episode. Two then ask the manager about the occasion, while
 * the third keeps its own mark among the completed tutorials.
 */
#include "Game/ChefOfTheIsland/IChefOfTheIslandManager.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

static bool HasReachedTopScores(const IChefOfTheIslandManager &scores) {
    // Without a user the answer is no.
    const User *user = FindService<User>();
    return user && user->UnlockedEpisode() >= scores.StartingEpisode();
}

RULE_VALIDATOR(ChefOfTheIslandTopScoreValidator, ServiceRule, IChefOfTheIslandManager &scores) {
    // The manager is asked last because its yes is given once: asking too early would use up the
    // occasion.
    return HasReachedTopScores(scores) && scores.CanShowReachedFirst();
}

RULE_VALIDATOR(PassedAFriendValidator, ServiceRule, IChefOfTheIslandManager &scores) {
    return HasReachedTopScores(scores) && scores.CanShowPassedAFriend();
}

// Lets a popup open once for each player, from minLevel on. For minLevel, choose a level that introduces no other
// feature.
class ChefOfTheIslandValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto scores = FindService<IChefOfTheIslandManager>();
        if (!scores || !HasReachedTopScores(*scores) || PlayersUnlockedLevel() < minLevel ||
            HasCompletedTutorial(tutorialName))
            return false;
        // A successful check marks the tutorial at once, so a second call returns false. Call it
        // only when the popup will really open.
        ServiceRef<User>()->Tutorials().MarkCompleted(tutorialName);
        return true;
    }

    static void Describe(TypeDescription<ChefOfTheIslandValidator> type) {
        type.Base<AssetValidator>()
            .Fields<&ChefOfTheIslandValidator::tutorialName, &ChefOfTheIslandValidator::minLevel>();
    }

private:
    std::string tutorialName = "ChefOfTheIslandTutorial";
    int32_t minLevel = 0;
};
DESCRIBED_TYPE(ChefOfTheIslandValidator, "Tarrowby.ChefOfTheIslandValidator")

}
