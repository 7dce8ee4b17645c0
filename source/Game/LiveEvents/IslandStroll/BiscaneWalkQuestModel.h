#pragma once

#include "Game/EventKit/Quests/LevelPoolQuestModels.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/Player/AtStake.h"

namespace Tarrowby {

// The Island Stroll: a short path of levels in a world of its own. A loss leads back to its start, the last level ends
// a round, and the best score of each level is kept.
class BiscaneWalkQuestModel final : public BaseRandomLevelPoolQuestModel, public IBiscaneWalkQuestModel {
public:
    // In seconds.
    static constexpr int32_t DEFAULT_INTRO_POPUP_COOLDOWN = 21600;

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    // True only in the event's own world, at the highest unlocked level.
    bool CanMakeProgressOnLevelWin() const override;

    int32_t WorldId() const override { return ConfigData<int32_t>("worldId", 1); }
    int32_t LevelCount() const override { return ConfigData<int32_t>("levelCount", 5); }
    std::string GetLevelMapping(int32_t levelId) const override;

    // The current and the unlocked level count from 1, and are -1 if nothing is saved.
    int32_t CurrentLevel() const override { return GetStateData<int32_t>("currentLevel", -1); }
    void SetCurrentLevel(int32_t value) override { Remember("currentLevel", value); }
    int32_t UnlockedLevel() const override { return GetStateData<int32_t>("unlockedLevel", -1); }
    void SetUnlockedLevel(int32_t value) override { Remember("unlockedLevel", value); }
    // The number of starts of the event, including those after a reset.
    int32_t AttemptCount() const { return GetStateData<int32_t>("attemptCount", 0); }
    void SetAttemptCount(int32_t value) { Remember("attemptCount", value); }
    int32_t TutorialCompleted() const { return GetStateData<int32_t>("tutorialCompleted", 0); }
    void SetTutorialCompleted(int32_t value) { Remember("tutorialCompleted", value); }
    // True while a level is being played.
    bool RoundInProgress() const override { return AtStake::Get<bool>(*this, "roundInProgress", false); }
    void SetRoundInProgress(bool value) { AtStake::SetPlayed(*this, "roundInProgress", value); }
    // Whether the player has lost, and still has to walk back to the first level.
    bool WantFlowReset() const override { return GetStateData<bool>("wantFlowReset", false); }
    void SetWantFlowReset(bool value) { Remember("wantFlowReset", value); }

    // In Unix seconds.
    int64_t IntroPopupSeenAt() const { return GetStateData<int64_t>("popupSeenAt", 0); }
    void SetIntroPopupSeenAt(int64_t value) { Remember("popupSeenAt", value); }
    int32_t IntroPopupCooldown() const { return ConfigData<int32_t>("popupCooldown", DEFAULT_INTRO_POPUP_COOLDOWN); }
    bool CanShowIntroPopup() override;

    Dictionary Scores() const override { return GetStateData<Dictionary>("scores", nullptr); }
    void SetScores(const Dictionary &scores) { Remember("scores", scores); }
    // The best score of the current level.
    int32_t CurrentScore() const;
    void SetCurrentScore(int32_t score);
    int32_t TotalScore() const override;
    // Saves the score if it is the best so far.
    void SaveScore(int32_t score);

    void ResetProgression(bool dispatchEvent);
    void Reset();
    void ResetQuest() override { Reset(); }

    static void Describe(TypeDescription<BiscaneWalkQuestModel> type);

protected:
    void OnQuestModelRemoved(Norvex::QuestModelRemoved &event) override;
};

}
