/*
 * Lets the player browse his pets and dress them, with `chosen` as the state that links the parts.
 * A tap reaches TryOn, which changes the preview on the rendered pet's Outfit, and UpdateOffer
 * then derives the marks and the button below the pet from `chosen`. UseChosen acts on that
 * button: it equips, unequips, or goes through FindOffer and Buy to a purchase, which ends in
 * OnBought. The Outfit is reached through the rendered pet, so previews have to be cleared before
 * that pet is.
 */
#include "Game/Pets/Wardrobe/PetCollectionPopup.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PetEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Pets/PetModules.h"
#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/ScrollView.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static std::string TextOf(std::string_view key) { return Services::Translation()->Translate(key); }

static void RemoveChildren(const Transform &parent) {
    // A copy, since destroying a child may change the parent's list during the loop.
    const std::vector<Transform *> children = parent.Children();
    for (Transform *child : children)
        DestroyImmediate(child->Host());
}

// --- Opening and closing ---

bool PetCollectionPopup::Setup() {
    ListPets();
    ListCostumes();
    Services::Event()->AddEventHandler<PetNewWearableStateChange>(this, &PetCollectionPopup::OnNewWearable);
    return true;
}

void PetCollectionPopup::Display() {
    // Display also works without a wardrobe: OpenWhatIsAskedFor then falls back to the list of
    // pets.
    if (WardrobeModule *wardrobe = WardrobeModule::Find())
        wardrobe->UpdateHighestCollectionVersionSeen();
    BasePopup::Display();
    OpenWhatIsAskedFor();
}

void PetCollectionPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // StopTrying comes before Clear, because it finds the outfit through the rendered pet. In the
    // opposite order the previews could no longer be reached.
    StopTrying();
    renderedPet.Clear();
}

void PetCollectionPopup::OnDestroyed() {
    renderedPet.Clear();
    BasePopup::OnDestroyed();
}

static std::vector<Ref<PetDefinition>> PetsOfPlayer() {
    // Yields an empty list if the manager or its unlock module isn't there. Callers use an empty
    // result as the sign that there is no pet to dress.
    const ServiceRef<IPetAvatarManager> manager;
    const auto *unlocks = manager ? manager->GetModule<PetUnlockModule>() : nullptr;
    std::vector<Ref<PetDefinition>> pets;
    for (const Ref<AvatarDefinition> &avatar :
         manager ? manager->AvatarDefinitions() : std::vector<Ref<AvatarDefinition>>()) {
        auto *pet = dynamic_cast<PetDefinition *>(avatar.Get());
        if (pet && unlocks && unlocks->IsPetUnlocked(pet))
            pets.push_back(pet);
    }
    return pets;
}

void PetCollectionPopup::ListPets() {
    RemoveChildren(*petCards);
    const std::vector<Ref<PetDefinition>> pets = PetsOfPlayer();
    petList->Show(pets.empty() ? "empty" : "filled");
    for (const Ref<PetDefinition> &pet : pets) {
        PetCollectionCard *card = Instantiate(petCardTemplate, petCards.Get());
        card->Host()->SetName(pet->Name());
        // The action holds the pet by Ref and by value, as the loop variable is gone by the time
        // of the tap.
        card->Setup(*pet, {this, [this, pet] { ShowWardrobe(*pet); }});
    }
}

void PetCollectionPopup::ListCostumes() {
    RemoveChildren(*costumes);
    WardrobeModule *wardrobe = WardrobeModule::Find();
    if (!wardrobe)
        return;
    for (const Ref<WearableCategoryDefinition> &category : wardrobe->AllCategories()) {
        const SceneObject *title = Instantiate(categoryTemplate.Get(), costumes.Get());
        title->GetComponentInChildren<Label>(true)->SetText(TextOf(category->nameKey));
        // Matches the category with the sprites set up for it. A category without an entry gets a
        // default CategorySprites below.
        const auto sprites = std::ranges::find(categorySprites, category, &CategorySprites::Category);
        for (const Ref<WearableCollectionDefinition> &collection : category->collections) {
            PetCostumeCollectionPanel *panel = Instantiate(collectionTemplate, costumes.Get());
            panel->Host()->SetName(collection->Name());
            panel->Setup(*collection, *wardrobe, sprites == categorySprites.end() ? CategorySprites() : *sprites,
                         spriteLoader, {this, &PetCollectionPopup::TryOn});
        }
    }
}

// Lets the pet that was chosen for the next level try on the clothes for which the popup was opened.
void PetCollectionPopup::OpenWhatIsAskedFor() {
    const std::vector<Ref<PetDefinition>> pets = PetsOfPlayer();
    if (!Config().OpenCustomizationScreen || pets.empty() || !WardrobeModule::Find())
        return ShowPets();
    // The manager can be used without a check here: PetsOfPlayer only returns pets if it found
    // one.
    const auto *selection = ServiceRef<IPetAvatarManager>()->GetModule<SelectionModule>();
    const auto comesAlong = [&](const auto &pet) { return selection && selection->HasSelected(*pet); };
    const auto selected = std::ranges::find_if(pets, comesAlong);

    const PetCollectionPopupConfig::CustomizationScreen &data = Config().CustomizationScreenData;
    // Exactly one wearable is tried on by itself. With none, or with two or more, the whole
    // collection is tried on instead.
    const Ref<DataAsset> &wanted = data.Wearables.size() == 1 ? data.Wearables.front() : data.Collection;
    // Falls back to the first pet if none is selected. If the wanted asset isn't a DataId the cast
    // gives null, and the wardrobe opens with nothing tried on.
    ShowWardrobe(selected == pets.end() ? *pets.front() : **selected, dynamic_cast<Norvex::DataId *>(wanted.Get()));
    // Has to follow ShowWardrobe, which switches to the screen whose layout ScrollTo measures.
    ScrollTo(data.Collection);
}

void PetCollectionPopup::ScrollTo(const Ref<DataAsset> &collection) const {
    auto *list = costumes->GetComponentInParent<ScrollView>();
    const auto panels = costumes->GetComponentsInChildren<PetCostumeCollectionPanel>();
    const auto panel = std::ranges::find(panels, collection.Get(), &PetCostumeCollectionPanel::Collection);
    if (!list || panel == panels.end())
        return;
    // The positions and sizes are read right below, so the layout can't wait for its regular
    // update.
    Layout::RebuildImmediately(dynamic_cast<RectTransform *>(GetTransform()));
    const auto &place = dynamic_cast<const RectTransform &>(*(*panel)->GetTransform());
    // The length that can be scrolled: a content of 2000 in a viewport of 800 hides 1200. It is 0
    // if everything fits.
    const float hidden = std::max(list->Content()->Size().y - list->Viewport()->Size().y, 0.0f);
    // The distance from the content's origin down to the panel's top edge. Y grows upwards, hence
    // the minus signs.
    const float above = -place.LocalPosition().y - place.Rect().Max().y;
    // Position 1 is the top of the list. With 1200 hidden and a panel 300 down, InverseLerp gives
    // 0.25 and the list moves to 0.75.
    list->SetNormalizedPosition(RectTransform::Axis::Vertical, 1 - Math::InverseLerp(0, hidden, above));
}

void PetCollectionPopup::ShowPets() {
    StopTrying();
    renderedPet.Clear();
    screens->Show("pets");
}

void PetCollectionPopup::ShowPetBeside(int32_t steps) {
    const std::vector<Ref<PetDefinition>> pets = PetsOfPlayer();
    const auto current = std::ranges::find(pets, dressedPet);
    if (current == pets.end())
        return;
    // Adding the size keeps the sum from going negative before the modulo. With three pets, a step
    // of -1 from index 0 gives (0 - 1 + 3) % 3 = 2, and a step of 1 from index 2 gives 6 % 3 = 0.
    // This holds for steps down to minus the number of pets.
    const size_t index = size_t(current - pets.begin() + steps + int32_t(pets.size())) % pets.size();
    // Passes a copy of `chosen`. ShowWardrobe takes its argument by reference and calls StopTrying
    // first, which sets `chosen` to null, so the clothes would be lost on the way to the next pet.
    ShowWardrobe(*pets[index], Ref(chosen));
}

void PetCollectionPopup::ShowWardrobe(PetDefinition &pet, const Ref<Norvex::DataId> &wanted) {
    if (!WardrobeModule::Find())
        return;
    // Ends the preview on the pet shown so far, while its outfit can still be found.
    StopTrying();
    dressedPet = &pet;
    for (const Ref<SceneObject> &arrow : petArrows)
        arrow->SetActive(PetsOfPlayer().size() > 1);
    screens->Show("wardrobe");
    // Also binds the components that have just been switched on.
    RefreshView();
    petNameText->SetText(TextOf(pet.AvatarName));
    UpdateOffer();
    // The wanted clothes are tried on in the callback, because TryOn needs the outfit of the new
    // pet's view. Until then `chosen` is null and the offer shows its hint.
    renderedPet.Show(pet, petRenderer.Get(), {this, [this, wanted] {
                                                  if (wanted)
                                                      TryOn(*wanted);
                                              }});
}

// --- Trying on ---

// The pieces of a collection, or the piece itself.
static std::vector<Ref<WearableDefinition>> PiecesOf(const Ref<Norvex::DataId> &wearable) {
    if (auto *piece = dynamic_cast<WearableDefinition *>(wearable.Get()))
        return {piece};
    const auto *collection = dynamic_cast<const WearableCollectionDefinition *>(wearable.Get());
    return collection ? collection->wearables : std::vector<Ref<WearableDefinition>>();
}

Tarrowby::Outfit *PetCollectionPopup::Outfit() const {
    // Null as long as no pet is rendered, or if its model has no outfit. Callers have to check for
    // this each time, since the view changes with the pet.
    const AvatarView *pet = renderedPet.View();
    const auto *clothes = pet ? pet->GetComponentInChildren<PetAvatarViewOutfitComponent>(true) : nullptr;
    return clothes ? clothes->Outfit() : nullptr;
}

void PetCollectionPopup::TryOn(Norvex::DataId &wearable) {
    Tarrowby::Outfit *outfit = Outfit();
    const Ref<Norvex::DataId> before = chosen;
    // A second tap on the same clothes takes them off again. Without an outfit the choice is
    // dropped too, so that no offer appears for clothes the pet can't show.
    if (!outfit || before == &wearable) {
        StopTrying();
        return UpdateOffer();
    }
    chosen = &wearable;
    if (auto *piece = dynamic_cast<WearableDefinition *>(&wearable))
        outfit->Preview(*piece);
    else if (const auto *collection = dynamic_cast<const WearableCollectionDefinition *>(&wearable))
        outfit->PreviewCollection(*collection);
    // The earlier clothes are taken off only now, so that the pet is never seen without either.
    const std::vector<Ref<WearableDefinition>> now = PiecesOf(chosen);
    for (const Ref<WearableDefinition> &piece : PiecesOf(before)) {
        // PreviewRemove clears the whole slot, whatever is tried on there. After a change from hat
        // A to hat B, A is no longer previewed, and removing it anyway would take off B. The count
        // keeps pieces that belong to both the earlier and the new choice.
        if (outfit->IsPreviewed(*piece) && std::ranges::count(now, piece) == 0)
            outfit->PreviewRemove(*piece);
    }
    UpdateOffer();
}

void PetCollectionPopup::StopTrying() {
    // Leaves the offer as it is. Callers that stay in the wardrobe have to call UpdateOffer
    // afterwards.
    chosen = nullptr;
    if (Tarrowby::Outfit *outfit = Outfit())
        outfit->PreviewClearAll();
}

bool PetCollectionPopup::OwnsChosen() const {
    const WardrobeModule *wardrobe = WardrobeModule::Find();
    // With nothing chosen the list is empty and all_of returns true, so callers check `chosen`
    // first. A collection counts as owned only when the player has each of its pieces.
    return wardrobe && std::ranges::all_of(PiecesOf(chosen), [&](const auto &piece) { return wardrobe->Has(*piece); });
}

bool PetCollectionPopup::WearsChosen() const {
    const Tarrowby::Outfit *outfit = Outfit();
    return outfit &&
           std::ranges::all_of(PiecesOf(chosen), [&](const auto &piece) { return outfit->IsEquipped(*piece); });
}

// --- Wearing and buying ---

PetCollectionPopup::Offer PetCollectionPopup::FindOffer() const {
    // The sources are tried in order: the piece's own, then that of the collection it belongs to.
    // A piece that is only sold with its collection therefore yields an offer whose item is the
    // collection.
    const auto fits = [](const WearableSource &source) { return source.Purchasable() || source.HasEventSource(); };
    auto *collection = dynamic_cast<WearableCollectionDefinition *>(chosen.Get());
    if (auto *piece = dynamic_cast<WearableDefinition *>(chosen.Get())) {
        if (fits(piece->source))
            return {&piece->source, piece};
        collection = WardrobeModule::Find()->GetCollectionFromWearable(*piece);
    }
    if (!collection || !fits(collection->source))
        return {};
    // Once the player owns a piece that is sold separately, the collection isn't offered as a whole: he completes it
    // piece by piece.
    const WardrobeModule &wardrobe = *WardrobeModule::Find();
    // Example: the hat of a collection is sold separately and the player owns it. The result is
    // then an empty Offer, even if the collection itself can be bought.
    const auto canCompleteIt = [&](const auto &piece) { return piece->source.Purchasable() && wardrobe.Has(*piece); };
    return std::ranges::any_of(collection->wearables, canCompleteIt) ? Offer() : Offer{&collection->source, collection};
}

// Returns the catalogue's entry for the item, whose price replaces the item's own. Null if there is none.
template <typename Item>
static std::shared_ptr<Item> FindListed(const Norvex::IPurchasableItem &item) {
    std::shared_ptr<Item> listed;
    const ServiceRef<IStoreItemProvider> catalogue;
    // The cast makes sure that an item is only looked up as its own kind. UpdateOffer uses this to
    // tell coins from money, by asking for both kinds in turn.
    if (catalogue && dynamic_cast<const Item *>(&item))
        catalogue->TryGetItem(item.ProductId, listed);
    return listed;
}

void PetCollectionPopup::UpdateOffer() {
    for (const auto *collection : costumes->GetComponentsInChildren<PetCostumeCollectionPanel>(true))
        collection->ShowChosen(chosen.Get());
    if (!chosen)
        return offerLooks->Show("hint");
    // Ownership is checked before any price, so clothes the player already has are never offered
    // for sale. Coins come next, then money, and what has no listed price ends up with the text
    // about events.
    if (OwnsChosen()) {
        wearText->SetText(TextOf(WearsChosen() ? "wardrobe_take_off" : "wardrobe_wear"));
        return offerLooks->Show("wear");
    }
    const Offer offer = FindOffer();
    const Norvex::IPurchasableItem *item = offer.source ? offer.source->PurchaseItem() : nullptr;
    if (const auto coins = item ? FindListed<SoftStoreItem>(*item) : nullptr) {
        coinsText->SetText(ToText(coins->Cost));
        return offerLooks->Show("coins");
    }
    if (const auto money = item ? FindListed<HardStoreItem>(*item) : nullptr) {
        PriceText::Show(*moneyText, *money);
        return offerLooks->Show("money");
    }
    eventText->SetText(TextOf(KeyOfEvent(offer)));
    offerLooks->Show("event");
}

void PetCollectionPopup::OnNewWearable() {
    // The view is refreshed first, then the offer, which may change from a price to wearing if the
    // new clothes are the chosen ones.
    RefreshView();
    UpdateOffer();
}

std::string PetCollectionPopup::KeyOfEvent(const Offer &offer) const {
    // An event source has its own text. Otherwise a collection without an offer asks the player to
    // get it piece by piece, and whatever is left is described as not available now.
    if (offer.source && offer.source->HasEventSource())
        return "wardrobe_event_" + offer.source->EventType().name;
    const bool isCollection = dynamic_cast<const WearableCollectionDefinition *>(chosen.Get());
    return isCollection && !offer.source ? "wardrobe_piece_by_piece" : "wardrobe_not_now";
}

void PetCollectionPopup::UseChosen() {
    Tarrowby::Outfit *outfit = Outfit();
    if (!outfit || !chosen)
        return;
    if (!OwnsChosen())
        return Buy(FindOffer());
    // Read once before the loop, since each Equip or Unequip changes what WearsChosen would
    // return. A collection that is worn only in part counts as not worn, so the tap puts on all of
    // it.
    const bool isWorn = WearsChosen();
    for (const Ref<WearableDefinition> &piece : PiecesOf(chosen)) {
        if (isWorn)
            outfit->Unequip(piece->slot);
        else
            outfit->Equip(*piece);
    }
    // The preview ends only now, so that a piece which stays on isn't taken off for a moment.
    outfit->PreviewClearAll();
    // After taking clothes off nothing is chosen and the offer returns to its hint. After putting
    // them on the choice stays, and the button offers to take them off.
    if (isWorn)
        chosen = nullptr;
    UpdateOffer();
}

// Opens the store if the player lacks the coins for the item. Returns whether it did.
static bool OpenStoreFor(const Norvex::IPurchasableItem *item) {
    // Items that aren't sold for coins return false, and so go straight to the purchaser. Having
    // exactly the price is enough: with a cost of 500, the store opens at 499 coins but not at
    // 500.
    const auto wanted = item ? FindListed<SoftStoreItem>(*item) : nullptr;
    if (!wanted || wanted->Currency != Store::Currencies::COINS ||
        ServiceRef<User>()->GetComponent<WendalInventory>()->coins.Quantity() >= wanted->Cost)
        return false;
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    request.TargetReward = std::make_shared<Norvex::RewardModel>(wanted->Currency, wanted->Cost);
    Services::Event()->Dispatch(request);
    return true;
}

void PetCollectionPopup::Buy(const Offer &offer) {
    const Norvex::IPurchasableItem *item = offer.source ? offer.source->PurchaseItem() : nullptr;
    // A second tap during a purchase is ignored. Otherwise the assignment below would destroy the
    // purchaser that is still at work.
    if (!offer.source || (purchaser && purchaser->IsBuying()))
        return;
    // If the configuration has changed the price since it was shown, the player sees the new price first.
    if (const auto listed = item ? FindListed<SoftStoreItem>(*item) : nullptr;
        listed && coinsText->Text() != ToText(listed->Cost))
        return UpdateOffer();
    if (OpenStoreFor(item))
        return;
    // Kept in a member because the purchase can finish after this method has returned.
    purchaser = std::make_unique<Purchaser>(*offer.source);
    // Captures the item of the offer instead of reading `chosen` later, as the player may tap
    // other clothes before the purchase completes.
    const auto onComplete = [this, item = offer.item](bool success) {
        if (success)
            OnBought(item);
    };
    purchaser->Purchase(offer.item.Get(), {this, onComplete});
}

// Puts the bought clothes on the pet if it is still trying them on.
void PetCollectionPopup::OnBought(const Ref<Norvex::DataId> &bought) {
    for (const Ref<WearableDefinition> &piece : PiecesOf(bought)) {
        WearablePurchasedEvent purchased;
        purchased.WearablePurchased = piece.Get();
        Services::Event()->Dispatch(purchased);
    }
    // All three conditions are needed because UseChosen does whatever the button would do. If the
    // player has moved on to a coat he doesn't own, it would start to buy the coat, and if the
    // clothes are already worn, it would take them off.
    if (chosen && OwnsChosen() && !WearsChosen())
        UseChosen();
    else
        UpdateOffer();
}

void PetCollectionPopup::Describe(TypeDescription<PetCollectionPopup> type) {
    using Self = PetCollectionPopup;
    // Only what is set up on the popup's object is listed. `chosen`, `dressedPet` and `purchaser`
    // are left out, as they are state that changes while the popup is in use.
    type.Base<BasePopup<PetCollectionPopupConfig>>()
        .Fields<&Self::screens, &Self::petList, &Self::petCards, &Self::petCardTemplate, &Self::petRenderer,
                &Self::petNameText, &Self::petArrows, &Self::costumes, &Self::categoryTemplate,
                &Self::collectionTemplate, &Self::categorySprites, &Self::offerLooks, &Self::wearText, &Self::coinsText,
                &Self::moneyText, &Self::eventText>()
        .Methods<&Self::ShowNextPet, &Self::ShowPreviousPet, &Self::UseChosen>();
}
DESCRIBED_TYPE(PetCollectionPopup, "Tarrowby.PetCollectionPopup")

}
