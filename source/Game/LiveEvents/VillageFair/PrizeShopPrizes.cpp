/*
 * Fills the shelf of the prize shop: the prizes, the rewards inside the chosen prize, the offer of
 * clothes, and the places of them all. PrizeShopPrizeBase::Bind reads the prize by its index,
 * resets the display, lets SetupReward choose a reward and then lets BindPrize load its icon. A
 * prize on the shelf has its own index, while a PrizeShopSubPrize takes SelectedPrizeIndex from
 * the popup, which must be set before it binds. The clothes button and the arranger both ask
 * WantedCollection, so that the sixth place and the button depend on the same condition.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopPrizes.h"

#include "Game/LiveEvents/VillageFair/PrizeShopParts.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPopup.h"
#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"
#include "Game/Rewards/RewardFormatter.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Common to all prizes ---

void PrizeShopPrizeBase::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Remembers the picture before a reward's icon replaces it, so that Bind can put it back.
    usualSprite = rewardItemImage->Sprite();
}

void PrizeShopPrizeBase::Bind() {
    const auto *const shop = PrizeShopQuestModel::Find();
    if (shop && PrizeIndex() >= 0 && PrizeIndex() < shop->GetPrizeCount())
        prizeInfo = shop->GetPrizeInfo(PrizeIndex());
    // Removes what is left of a prize that was shown here before.
    reward = nullptr;
    // Makes icons that are still loading outdated. If a load began at request 6 and this raises
    // the number to 7, its icon is dropped when it arrives.
    ++iconRequest;
    rewardItemImage->SetSprite(usualSprite.Get());
    // An earlier prize may have hidden the picture or the amount. Both are shown again before
    // SetupReward and BindPrize, which may hide them anew.
    rewardItemImage->Host()->SetActive(true);
    quantityText->Host()->SetActive(true);
    SetupReward();
    BindPrize();
}

// The strategy may be null; the amount is then still set, and BindPrize leaves the usual picture
// in place.
void PrizeShopPrizeBase::Choose(const RewardModel &entry) {
    reward = FindRewardStrategy(entry.Key);
    quantityText->SetText(RewardFormatter::GetRewardAmount(entry, true, false));
}

void PrizeShopPrizeBase::BindPrize() {
    if (!reward)
        return;
    // Hides the picture until the icon is there, so that the usual one doesn't show meanwhile. If
    // the load gives no icon, it stays hidden.
    rewardItemImage->Host()->SetActive(false);
    // Keeps a copy of the present request number, to be compared with the member when the load
    // ends.
    const auto show = [this, request = iconRequest](const Ref<Sprite> &icon) {
        if (request != iconRequest || !icon)
            return;
        rewardItemImage->SetSprite(icon.Get());
        rewardItemImage->Host()->SetActive(true);
    };
    Services::Asset()->Load<Sprite>(reward->GetAsset("icon"))->WithValue({this, show});
}

// --- Prize on the shelf ---

bool PrizeShopPrize::IsInStock() const {
    const auto *const shop = PrizeShopQuestModel::Find();
    return shop && prizeInfo && shop->IsPrizeInStock(prizeIndex);
}

void PrizeShopPrize::Bind() {
    // Must come first: it fills prizeInfo, without which IsInStock is false. It also shows the
    // amount again, which is hidden below for a prize that is sold out.
    PrizeShopPrizeBase::Bind();
    if (prizeInfo)
        prizeButton->SetTicketAmount(prizeInfo->Price);
    prizeButton->SetOutOfStock(!IsInStock());
    if (!IsInStock())
        quantityText->Host()->SetActive(false);
}
void PrizeShopPrize::SetupReward() {
    if (!prizeInfo || prizeInfo->RewardInfo.Rewards().empty())
        return;
    // One picture and one amount can't stand for several rewards. A prize with three rewards
    // chooses none of them, so the usual picture stays and the amount is hidden.
    if (prizeInfo->RewardInfo.Rewards().size() == 1)
        Choose(prizeInfo->RewardInfo.Rewards().front());
    else
        quantityText->Host()->SetActive(false);
}
void PrizeShopPrize::BindPrize() {
    // A prize that is sold out doesn't load its icon, since its button hides the prize anyway.
    if (IsInStock())
        PrizeShopPrizeBase::BindPrize();
}
void PrizeShopPrize::OnClick() const { parent->ShowBuyPrizeScreen(prizeIndex); }

// The offer and the note that it is sold out exclude each other, so each call sets all the parts.
void PrizeShopPrizeButton::SetOutOfStock(bool isOutOfStock) const {
    ticket->Host()->SetActive(!isOutOfStock);
    prize->SetActive(!isOutOfStock);
    backing->SetActive(!isOutOfStock);
    button->SetInteractable(!isOutOfStock);
    outOfStockDisplay->SetActive(isOutOfStock);
}
void PrizeShopPrizeButton::SetTicketAmount(int32_t amount) const { ticket->SetAmount(amount); }
void PrizeShopPrizeButton::SetTicketText(const std::string &text) const { ticket->SetText(text); }

// --- What a prize holds ---

int32_t PrizeShopSubPrize::PrizeIndex() const { return parent->SelectedPrizeIndex; }
// For a prize with two rewards, subPrizeIndex 0 and 1 choose one each. A 2 lies past the end and
// chooses none.
void PrizeShopSubPrize::SetupReward() {
    if (prizeInfo && subPrizeIndex < std::ssize(prizeInfo->RewardInfo.Rewards()))
        Choose(prizeInfo->RewardInfo.Rewards()[size_t(subPrizeIndex)]);
}

// --- Clothes ---

WearableCollectionDefinition *PrizeShopWearablePrize::WantedCollection() {
    const auto *const shop = PrizeShopQuestModel::Find();
    const auto *const wardrobe = WardrobeModule::Find();
    const ServiceRef<IPetAvatarManager> pets;
    const auto *const unlocked = pets ? pets->GetModule<IPetUnlockModule>() : nullptr;
    // A missing shop, wardrobe or pet module and an empty collection name all count as no clothes
    // to sell.
    if (!shop || !wardrobe || !unlocked || !unlocked->IsAnyPetUnlocked() || shop->WearableCollectionName().empty())
        return nullptr;
    WearableCollectionDefinition *const collection = wardrobe->GetCollection(shop->WearableCollectionName());
    return collection && !wardrobe->Has(*collection) ? collection : nullptr;
}

void PrizeShopWearablePrize::Bind() {
    // Kept for OnClick, so that the tap opens the same clothes that the button shows.
    wearableCollectionDefinition = WantedCollection();
    const bool isShown = bool(wearableCollectionDefinition);
    prizeButton->Host()->SetActive(isShown);
    particleObject->SetActive(isShown);
    if (!isShown)
        return;
    prizeButton->SetTicketText(Services::Translation()->Translate(shopTextKey));
    Services::Asset()
        ->Load<Sprite>(wearableCollectionDefinition->uiFullCollectionSprite)
        ->WithValue({this, [this](const Ref<Sprite> &sprite) { buttonImage->SetSprite(sprite.Get()); }});
}

void PrizeShopWearablePrize::OnClick() const {
    const auto *const wardrobe = WardrobeModule::Find();
    // The collection is null if the last Bind found nothing to offer.
    if (!wardrobe || !wearableCollectionDefinition)
        return;
    const auto config = std::make_shared<PetCollectionPopupConfig>();
    config->OpenCustomizationScreen = true;
    config->CustomizationScreenData.Collection = wearableCollectionDefinition.Get();
    config->CustomizationScreenData.Category = wardrobe->GetCategoryFromCollection(*wearableCollectionDefinition);
    // The screen gets each piece of the collection, whether or not the player owns it.
    for (const Ref<WearableDefinition> &wearable : wearableCollectionDefinition->wearables)
        config->CustomizationScreenData.Wearables.push_back(wearable.Get());
    Services::Popup()->DisplayImmediate(config);
}

// Copies the anchors together with the anchored position, because the position is measured from
// the anchors. The shorter list sets the number of moves: with six prizes and five places, the
// sixth prize stays where it is.
void PrizeShopArranger::Bind() {
    const auto &places = PrizeShopWearablePrize::WantedCollection() ? transforms6Slot : transforms5Slot;
    for (size_t i = 0; i < std::min(prizes.size(), places.size()); ++i) {
        prizes[i]->SetAnchorMin(places[i]->AnchorMin());
        prizes[i]->SetAnchorMax(places[i]->AnchorMax());
        prizes[i]->SetAnchoredPosition(places[i]->AnchoredPosition());
    }
}

// --- Descriptions ---

void PrizeShopPrizeBase::Describe(TypeDescription<PrizeShopPrizeBase> type) {
    using Self = PrizeShopPrizeBase;
    // Abstract, since PrizeIndex and SetupReward have no body here. The fields, parent included,
    // are described once for both kinds of prize that derive from this class.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::quantityText, &Self::rewardItemImage, &Self::parent>()
        .Abstract();
}
void PrizeShopPrizeButton::Describe(TypeDescription<PrizeShopPrizeButton> type) {
    using Self = PrizeShopPrizeButton;
    type.Base<Component>()
        .Fields<&Self::ticket, &Self::backing, &Self::prize, &Self::outOfStockDisplay, &Self::button>();
}
void PrizeShopPrize::Describe(TypeDescription<PrizeShopPrize> type) {
    using Self = PrizeShopPrize;
    type.Base<PrizeShopPrizeBase>().Fields<&Self::prizeButton, &Self::prizeIndex>().Methods<&Self::OnClick>();
}
void PrizeShopSubPrize::Describe(TypeDescription<PrizeShopSubPrize> type) {
    type.Base<PrizeShopPrizeBase>().Fields<&PrizeShopSubPrize::subPrizeIndex>();
}
void PrizeShopWearablePrize::Describe(TypeDescription<PrizeShopWearablePrize> type) {
    using Self = PrizeShopWearablePrize;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::prizeButton, &Self::particleObject, &Self::buttonImage>()
        .Methods<&Self::OnClick>();
}
void PrizeShopArranger::Describe(TypeDescription<PrizeShopArranger> type) {
    using Self = PrizeShopArranger;
    type.Base<AbstractBindableComponent>().Fields<&Self::prizes, &Self::transforms5Slot, &Self::transforms6Slot>();
}
DESCRIBED_TYPE(PrizeShopPrizeBase, "Tarrowby.PrizeShopPrizeBase")
DESCRIBED_TYPE(PrizeShopPrizeButton, "Tarrowby.PrizeShopPrizeButton")
DESCRIBED_TYPE(PrizeShopPrize, "Tarrowby.PrizeShopPrize")
DESCRIBED_TYPE(PrizeShopSubPrize, "Tarrowby.PrizeShopSubPrize")
DESCRIBED_TYPE(PrizeShopWearablePrize, "Tarrowby.PrizeShopWearablePrize")
DESCRIBED_TYPE(PrizeShopArranger, "Tarrowby.PrizeShopArranger")

}
