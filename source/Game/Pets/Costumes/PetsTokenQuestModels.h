#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Pets/IPetAvatarManager.h"

namespace Norvex {
struct RewardGrantedEvent;
}

namespace Tarrowby {

// The quest for one kind of the pets' tokens. Whenever enough are gathered, it grants a reward and starts again. The
// tokens of past rewards are counted under "CommonV2_Rewarded", "RareV2_Rewarded" or "EpicV2_Rewarded", so that the
// quest's expression can subtract them. All three stand here since the check of the content takes its names from the
// code.
class PetsTokenSubQuestModel : public BlockCollectionSubQuestModel, public virtual IPetsTokenSubQuestModel {
public:
    // Once a reward has been granted, this is the progress towards the next one, not a full bar.
    float Progress() const override { return AbstractQuestModel::Progress(); }
    float LastProgress() const override { return BlockCollectionSubQuestModel::LastProgress(); }
    std::string TrackingKey() const override;

    static void Describe(TypeDescription<PetsTokenSubQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnRewardGranted(Norvex::RewardGrantedEvent &event);
};

// Each kind of token has a quest class of its own, because templates are found by their class.
class PetsTokenCommonSubQuestModel final : public PetsTokenSubQuestModel {
public:
    static void Describe(TypeDescription<PetsTokenCommonSubQuestModel> type);
};
class PetsTokenRareSubQuestModel final : public PetsTokenSubQuestModel {
public:
    static void Describe(TypeDescription<PetsTokenRareSubQuestModel> type);
};
class PetsTokenEpicSubQuestModel final : public PetsTokenSubQuestModel {
public:
    static void Describe(TypeDescription<PetsTokenEpicSubQuestModel> type);
};

// The event's main quest, whose sub-quests are the kinds of tokens.
class PetsTokenQuestModel final : public BaseTBQuestModel, public virtual IPetsTokenQuestModel {
public:
    bool HasProgressed() const override;

    static void Describe(TypeDescription<PetsTokenQuestModel> type);
};

}
