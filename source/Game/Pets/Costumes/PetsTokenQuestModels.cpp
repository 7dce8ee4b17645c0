/*
 * Lets a token quest repeat itself by keeping count of the tokens that past rewards have used up,
 * and ties the kinds of tokens to the main quest and to tracking. When a reward is granted, the
 * sub-quest that is its source adds its amount to a number on the player's board, which the
 * quest's expression can subtract.
 */
#include "Game/Pets/Costumes/PetsTokenQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/EngineEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Norvex::IEventModel;

// Cuts the variant at its first capital V and lowers the rest: "CommonV2" gives "Pets_common".
// Without a V the whole variant is kept.
std::string PetsTokenSubQuestModel::TrackingKey() const {
    const std::string variant = Variant();
    return "Pets_" + ToLower(variant.substr(0, variant.find('V')));
}

void PetsTokenSubQuestModel::AddEventListeners() {
    BlockCollectionSubQuestModel::AddEventListeners();
    handlers.Add<Norvex::RewardGrantedEvent>(this, &PetsTokenSubQuestModel::OnRewardGranted);
}

void PetsTokenSubQuestModel::OnRewardGranted(Norvex::RewardGrantedEvent &event) {
    // The event comes for other sources' rewards too, and those must not change this quest's
    // count.
    if (event.Source != this)
        return;
    const Dictionary board = stats->Board();
    // The first reward for this type of object finds no inner dictionary, so an empty one is made
    // before it is read.
    if (!DictionaryAt(board, ObjectType()))
        board.Set(ObjectType(), Dictionary());
    // The code relies on a Dictionary being a handle to shared content: the count is set through
    // this local and not written back to the board.
    const Dictionary counts = board[ObjectType()].AsDictionary();
    const std::string rewarded = Variant() + "_Rewarded";
    // A missing count is taken as 0. With 40 stored and an amount of 20, it becomes 60.
    counts.Set(rewarded, Lenient<int32_t>(counts, rewarded).value_or(0) + Amount());
    user->ApplyChanges();
}

// The main quest also counts as progressed when one of its kinds has. Empty entries among the
// sub-quests are skipped.
bool PetsTokenQuestModel::HasProgressed() const {
    return BaseTBQuestModel::HasProgressed() ||
           std::ranges::any_of(GetSubQuests<PetsTokenSubQuestModel>(),
                               [](const auto &kind) { return kind.second && kind.second->HasProgressed(); });
}

void PetsTokenSubQuestModel::Describe(TypeDescription<PetsTokenSubQuestModel> type) {
    type.Base<BlockCollectionSubQuestModel>();
}
void PetsTokenCommonSubQuestModel::Describe(TypeDescription<PetsTokenCommonSubQuestModel> type) {
    type.Base<PetsTokenSubQuestModel>().Mark(EventSettings());
}
void PetsTokenRareSubQuestModel::Describe(TypeDescription<PetsTokenRareSubQuestModel> type) {
    type.Base<PetsTokenSubQuestModel>().Mark(EventSettings());
}
void PetsTokenEpicSubQuestModel::Describe(TypeDescription<PetsTokenEpicSubQuestModel> type) {
    type.Base<PetsTokenSubQuestModel>().Mark(EventSettings());
}
void PetsTokenQuestModel::Describe(TypeDescription<PetsTokenQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
// The shared base class PetsTokenSubQuestModel is not registered here, just the kinds that derive
// from it.
DESCRIBED_TYPE(PetsTokenCommonSubQuestModel, "Tarrowby.PetsTokenCommonSubQuestModel")
DESCRIBED_TYPE(PetsTokenRareSubQuestModel, "Tarrowby.PetsTokenRareSubQuestModel")
DESCRIBED_TYPE(PetsTokenEpicSubQuestModel, "Tarrowby.PetsTokenEpicSubQuestModel")
DESCRIBED_TYPE(PetsTokenQuestModel, "Tarrowby.PetsTokenQuestModel")

class PetsTokenSubQuestTracking final : public BaseQuestTracking {
public:
    // The same id for all kinds of tokens.
    std::string GetEventId(IEventModel &) const override { return "Pets"; }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *kind = dynamic_cast<const PetsTokenSubQuestModel *>(&model);
        // A model that is no token quest requires 0.
        return kind ? kind->Amount() : 0;
    }
    static void Describe(TypeDescription<PetsTokenSubQuestTracking> type) { type.Base<BaseQuestTracking>(); }
};
DESCRIBED_TYPE(PetsTokenSubQuestTracking, "Tarrowby.PetsTokenSubQuestTracking")

}
