/*
 * Registers the item types by name and keeps the state of the two kinds of views. A ScrollObjectV2
 * gets its item, index and dummy state together in SetupWithData, and RefreshDummyState later sets
 * a dummy up again as a full view. A ScrollObject takes just an item, and resets itself when it
 * gets a different one.
 */
#include "Game/UI/Lists/ScrollObject.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Makes the registered name from the enumerator itself, so the two can't differ. A new enumerator
// needs an entry here to be registered.
#define ITEM_TYPE(name) EnumMember(#name, ScrollObjectTypeEnum::name)
DESCRIBED_ENUM(ScrollObjectTypeEnum, "Tarrowby.ScrollObjectTypeEnum", ITEM_TYPE(StoreBundle), ITEM_TYPE(StoreCoinPack),
               ITEM_TYPE(StoreBooster), ITEM_TYPE(StoreSendReceive), ITEM_TYPE(StoreBanner), ITEM_TYPE(StoreMoreButton),
               ITEM_TYPE(StoreTeamOfferBundle), ITEM_TYPE(StoreStarterPackOfferBundle),
               ITEM_TYPE(StoreSimpleOfferBundle), ITEM_TYPE(StoreThemedOfferBundle),
               ITEM_TYPE(StoreThemedLeftOfferBundle), ITEM_TYPE(StoreLives), ITEM_TYPE(StoreVideoAdLives),
               ITEM_TYPE(StoreHappyHour), ITEM_TYPE(StoreTemplateSale), ITEM_TYPE(StoreTemplateSaleV2),
               ITEM_TYPE(StorePurchaseDisclaimer), ITEM_TYPE(StorePetCollection), ITEM_TYPE(ProfileFriend),
               ITEM_TYPE(ProfileIcon), ITEM_TYPE(LeaderboardEventGemPvpPlayerRow), ITEM_TYPE(RewardTrackItem),
               ITEM_TYPE(DailySpecialsTaskRow), ITEM_TYPE(StampCardSlotUpper), ITEM_TYPE(StampCardSlotLower),
               ITEM_TYPE(BattlePassTier), ITEM_TYPE(BattlePassFree), ITEM_TYPE(BattlePassPremium),
               ITEM_TYPE(BattleLeaderboardGemPlayerRow), ITEM_TYPE(BattleLeaderboardGemElimination),
               ITEM_TYPE(KenoCard), ITEM_TYPE(KenoCardJackpot), ITEM_TYPE(ColorScrambleShelfRow),
               ITEM_TYPE(FlexibleSideContentStagePanel))
#undef ITEM_TYPE

void ScrollObjectV2::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    // UnDummy passes the view's own data as item, so this may be a self-assignment, which a
    // shared_ptr allows.
    data = item;
    index = itemIndex;
    setupAsDummy = asDummy && AllowDummying();
}

void ScrollObjectV2::RefreshDummyState(bool asDummy) {
    if (asDummy || !setupAsDummy || !AllowDummying())
        return;
    // Cleared before the call because an override of UnDummy need not call SetupWithData; the view
    // is thus converted once.
    setupAsDummy = false;
    UnDummy();
}

// A template isn't laid out, so its size delta is taken as its size.
Vector2 ScrollObject::GetSize() const {
    return Host()->GetScene() ? GetRectTransform()->Size() : GetRectTransform()->SizeDelta();
}

void ScrollObject::SetObjectData(const ListItem &item) {
    // Compares pointers, so an item that was changed in place doesn't reset the view.
    if (item == data)
        return;
    // Has to come before the assignment, since resetting clears data.
    ResetObject();
    data = item;
}

void ScrollObjectV2::Describe(TypeDescription<ScrollObjectV2> type) {
    type.Base<RectComponent>().Fields<&ScrollObjectV2::preferredSize>();
}
void ScrollObject::Describe(TypeDescription<ScrollObject> type) { type.Base<RectComponent>(); }
DESCRIBED_TYPE(ScrollObjectV2, "Tarrowby.ScrollObjectV2")
DESCRIBED_TYPE(ScrollObject, "Tarrowby.ScrollObject")

}
