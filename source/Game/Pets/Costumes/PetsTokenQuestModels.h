#pragma once

#include "Game/EventKit/Quests/CollectionQuestModels.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Pets/IPetAvatarManager.h"

namespace Norvex {
struct RewardGrantedEvent;
}

namespace Tarrowby {

// One kind of the pets' tokens. Whenever enough are gathered it pays a reward and begins anew; a count of its own
// beside that of the pieces tells how many were paid for, so that its expression can take them off:
// "CommonV2_Rewarded", "RareV2_Rewarded" or "EpicV2_Rewarded".
class PetsTokenSubQuestModel : public BlockCollectionSubQuestModel, public virtual IPetsTokenSubQuestModel {
public:
    // A kind that has just paid isn't full, but as far as the next tokens have brought it.
    float Progress() const override { return AbstractQuestModel::Progress(); }
    float LastProgress() const override { return BlockCollectionSubQuestModel::LastProgress(); }
    std::string TrackingKey() const override;

    static void Describe(TypeDescription<PetsTokenSubQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnRewardGranted(Norvex::RewardGrantedEvent &event);
};

// Templates are found by their class, and each kind has one.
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

// All kinds together.
class PetsTokenQuestModel final : public BaseTBQuestModel, public virtual IPetsTokenQuestModel {
public:
    bool HasProgressed() const override;

    static void Describe(TypeDescription<PetsTokenQuestModel> type);
};

}
