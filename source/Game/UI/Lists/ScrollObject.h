#pragma once

#include "Engine/UI/Lists/DynamicScrollObject.h"

// The items of the game's lists, and their views.
namespace Tarrowby {

// The types of list items, which choose the item's template. Names with the same number are used on different screens.
enum class ScrollObjectTypeEnum : int32_t {
    StoreBundle = 0,
    StoreCoinPack = 1,
    StoreBooster = 2,
    StoreSendReceive = 3,
    StoreBanner = 4,
    StoreMoreButton = 5,
    StoreTeamOfferBundle = 6,
    StoreStarterPackOfferBundle = 7,
    StoreSimpleOfferBundle = 8,
    StoreThemedOfferBundle = 9,
    StoreThemedLeftOfferBundle = 10,
    StoreLives = 11,
    StoreVideoAdLives = 12,
    StoreHappyHour = 13,
    StoreTemplateSale = 14,
    StoreTemplateSaleV2 = 15,
    StorePurchaseDisclaimer = 16,
    StorePetCollection = 17,
    ProfileFriend = 50,
    ProfileIcon = 51,
    LeaderboardEventGemPvpPlayerRow = 60,
    RewardTrackItem = 70,
    DailySpecialsTaskRow = 80,
    StampCardSlotUpper = 90,
    StampCardSlotLower = 91,
    BattlePassTier = 90,
    BattlePassFree = 91,
    BattlePassPremium = 92,
    BattleLeaderboardGemPlayerRow = 100,
    BattleLeaderboardGemElimination = 101,
    KenoCard = 110,
    KenoCardJackpot = 111,
    ColorScrambleShelfRow = 112,
    FlexibleSideContentStagePanel = 120,
};

// The base of all items. Each list has a subclass with its own data.
class ScrollObjectData : public Norvex::IDynamicScrollData {
public:
    explicit ScrollObjectData(ScrollObjectTypeEnum templateType) : templateType(templateType) {}
    ScrollObjectTypeEnum TemplateType() const { return templateType; }

private:
    ScrollObjectTypeEnum templateType;
};
using ListItem = std::shared_ptr<ScrollObjectData>;

// The view of an item of a PooledSingleAxisLayoutContainerV2:
//
//     void FriendRow::SetupWithData(const ListItem &item, int index, bool asDummy) {
//         ScrollObjectV2::SetupWithData(item, index, asDummy);
//         name->SetText(static_cast<const FriendItem &>(*item).name);
//     }
class ScrollObjectV2 : public RectComponent {
public:
    // The pivot of all views.
    static constexpr Vector2 TopLeft{0, 1};

    const ListItem &Data() const { return data; }
    int Index() const { return index; }
    bool SetupAsDummy() const { return setupAsDummy; }

    // The size of the view. The list asks the template for it, and never measures a view.
    virtual Vector2 GetSize() const { return preferredSize; }
    // Whether the view has a simpler form, a dummy, for while the list moves fast.
    virtual bool AllowDummying() const { return false; }
    virtual void SetupWithData(const ListItem &item, int itemIndex, bool asDummy);
    virtual void UnDummy() { SetupWithData(data, index, false); }
    virtual void ResetOnGettingPooled() {}
    virtual void CleanupForDestroy() { data = nullptr; }
    // Turns a dummy into a full view, but only if asDummy is false. Never does the reverse.
    void RefreshDummyState(bool asDummy);

    static void Describe(TypeDescription<ScrollObjectV2> type);

protected:
    void OnCreated() override { GetRectTransform()->SetPivot(TopLeft); }

private:
    // The size of the view. In a vertical list, a width of 0 stands for the whole width of the list; in a horizontal
    // one, a height of 0 for its whole height.
    Vector2 preferredSize;

    ListItem data;
    int index = 0;
    bool setupAsDummy = false;
};

// The view of an item of a PooledSingleAxisLayoutContainer.
class ScrollObject : public RectComponent {
public:
    const ListItem &Data() const { return data; }

    virtual Vector2 GetSize() const;
    virtual void ResetObject() { data = nullptr; }
    virtual void SetObjectData(const ListItem &item);

    static void Describe(TypeDescription<ScrollObject> type);

private:
    ListItem data;
};

}
