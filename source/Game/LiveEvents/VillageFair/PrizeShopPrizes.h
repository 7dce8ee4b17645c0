#pragma once

#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Drawing/Sprite.h"

namespace Hostside {
class Button;
class Image;
class Label;
class RectTransform;
}
namespace Norvex {
class IRewardStrategy;
}

namespace Tarrowby {

class PrizeShopPopup;
class PrizeShopTicket;
class WearableCollectionDefinition;

// Shows one reward of a prize.
class PrizeShopPrizeBase : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PrizeShopPrizeBase> type);

protected:
    void OnCreated() override;

    virtual int32_t PrizeIndex() const = 0;
    // Chooses the reward to show. If none is chosen, rewardItemImage keeps its usual picture.
    virtual void SetupReward() = 0;
    virtual void BindPrize();
    void Choose(const Norvex::RewardModel &entry);

    Ref<Label> quantityText;
    Ref<Image> rewardItemImage;
    Ref<PrizeShopPopup> parent;

    std::optional<PrizeShopQuestModel::PrizeInfo> prizeInfo;

private:
    Norvex::IRewardStrategy *reward = nullptr;
    Ref<Sprite> usualSprite;
    int32_t iconRequest = 0;
};

// A button on the shelf: a prize with its price, or a note that the prize is sold out.
class PrizeShopPrizeButton final : public Component {
public:
    void SetOutOfStock(bool isOutOfStock) const;
    void SetTicketAmount(int32_t amount) const;
    void SetTicketText(const std::string &text) const;

    static void Describe(TypeDescription<PrizeShopPrizeButton> type);

private:
    Ref<PrizeShopTicket> ticket;
    Ref<SceneObject> backing, prize, outOfStockDisplay;
    Ref<Button> button;
};

// A prize on the shelf.
class PrizeShopPrize final : public PrizeShopPrizeBase {
public:
    void Bind() override;
    void OnClick() const;

    static void Describe(TypeDescription<PrizeShopPrize> type);

protected:
    int32_t PrizeIndex() const override { return prizeIndex; }
    void SetupReward() override;
    void BindPrize() override;

private:
    bool IsInStock() const;

    Ref<PrizeShopPrizeButton> prizeButton;
    int32_t prizeIndex = 0;
};

// One reward of the prize that the player looks at.
class PrizeShopSubPrize final : public PrizeShopPrizeBase {
public:
    static void Describe(TypeDescription<PrizeShopSubPrize> type);

protected:
    int32_t PrizeIndex() const override;
    void SetupReward() override;

private:
    int32_t subPrizeIndex = 0;
};

// The event's clothes as a prize. A tap leads to the screen where they are sold.
class PrizeShopWearablePrize final : public Norvex::AbstractBindableComponent {
public:
    // The event's clothes; null if the player has no pet to wear them, or owns all of them.
    static WearableCollectionDefinition *WantedCollection();

    void Bind() override;
    void Unbind() override {}
    void OnClick() const;

    static void Describe(TypeDescription<PrizeShopWearablePrize> type);

private:
    static constexpr std::string_view shopTextKey = "shop";

    Ref<PrizeShopPrizeButton> prizeButton;
    Ref<SceneObject> particleObject;
    Ref<Image> buttonImage;
    Ref<WearableCollectionDefinition> wearableCollectionDefinition;
};

// Places the prizes on the shelf. While the event's clothes are for sale, the shelf has one more place. The objects of
// the prizes and of the places must have the same parent.
class PrizeShopArranger final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PrizeShopArranger> type);

private:
    std::vector<Ref<RectTransform>> prizes;
    std::vector<Ref<RectTransform>> transforms5Slot, transforms6Slot;
};

}
