/*
 * Checks the clothes of pets: what the player owns, what a pet wears or tries on, how the pieces
 * are loaded onto its model, and how they are bought. Some tests attach a small WardrobeModule,
 * built from the fixture's own pieces, to a described manager; the others take the game's wardrobe
 * from WardrobeModule::Find and look at the sprites on real pet models. Changes go through an
 * Outfit or through the module, and sprites load over several frames, so the tests step before
 * they read what is shown.
 */
#include "Game/Events/PetEvents.h"
#include "Game/GameFixture.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"
#include "Game/Pets/Wardrobe/WearableSourcePurchaser.h"
#include "Game/Store/FakeTill.h"

#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;

constexpr std::string_view onePet = "{avatars: ['#a'], '#a': {type: 'PetDefinition', storageId: 'a'}}";

// A hat and a cap in one collection, and a bow in a later one.
struct WardrobeTest : GameTest {
    // The fixture keeps the asset in `assets`, so the returned reference stays valid for the whole
    // test.
    template <typename T>
    T &Make(std::string name) {
        Owned<T> asset = CreateAsset<T>(std::move(name));
        T &made = *asset;
        assets.push_back(std::move(asset));
        return made;
    }
    WearableDefinition &Piece(std::string name, WearableSlotId &slot) {
        auto &piece = Make<WearableDefinition>(std::move(name));
        piece.slot = &slot;
        return piece;
    }
    WardrobeTest() {
        hats.wearables = {&hat, &cap};
        bows.wearables = {&bow};
        // The hats keep the default version. The higher number makes the bows the later
        // collection, which matters for what counts as new.
        bows.version = 3;
        category.collections = {&hats, &bows};
    }
    // Builds a fresh module over the same pieces, as a new start of the game would. It takes
    // effect only when it is attached to the manager.
    std::shared_ptr<WardrobeModule> Open() {
        return std::make_shared<WardrobeModule>(WardrobeModule::Categories{&category},
                                                WardrobeModule::Slots{&head, &neck});
    }

    // Has to stay the first member: the initialisers below call Make, which adds to it. They also
    // rely on their own order, since the pieces need their slots.
    std::vector<Owned<DataAsset>> assets;
    WearableSlotId &head = Make<WearableSlotId>("Head");
    WearableSlotId &neck = Make<WearableSlotId>("Neck");
    WearableDefinition &hat = Piece("Hat", head);
    WearableDefinition &cap = Piece("Cap", head);
    WearableDefinition &bow = Piece("Bow", neck);
    WearableCollectionDefinition &hats = Make<WearableCollectionDefinition>("Hats");
    WearableCollectionDefinition &bows = Make<WearableCollectionDefinition>("Bows");
    WearableCategoryDefinition &category = Make<WearableCategoryDefinition>("All");
};

// The sprites of the clothes on the pet's model, in the order of the rig.
std::string ShownOn(const AvatarView &pet) {
    std::string shown;
    for (const AttachmentPoint *point : pet.GetComponentsInChildren<AttachmentPoint>(true)) {
        const Sprite *sprite = point->spriteRenderer->Sprite();
        // A space follows each name, so the number of spaces is the number of pieces shown. Points
        // without a sprite add nothing.
        shown += sprite ? sprite->Name() + " " : "";
    }
    return shown;
}

}

TEST_F(WardrobeTest, ThePlayerOwnsWhatHeUnlocksAndSeesWhatIsNew) {
    const DesignedPets pets(data, onePet);
    const auto wardrobe = Open();
    pets->AttachModule(wardrobe);
    EXPECT_EQ(WardrobeModule::Find(), wardrobe.get());
    EXPECT_EQ(wardrobe->GetCollectionFromWearable(cap), &hats);
    EXPECT_EQ(wardrobe->GetCategoryFromCollection(bows), &category);
    // The marker that the state holds for an emptied slot is not the name of a piece.
    EXPECT_EQ(wardrobe->GetWearable("__empty__"), nullptr);

    EXPECT_TRUE(wardrobe->HasNewlyUnlockedWearable()) << "He has seen no collection of that version";
    wardrobe->ClearNewlyUnlockedWearables();
    EXPECT_FALSE(wardrobe->HasNewlyUnlockedWearable());
    wardrobe->Unlock(hat);
    EXPECT_TRUE(wardrobe->HasNewlyUnlockedWearable());
    EXPECT_TRUE(wardrobe->Has("Hat"));
    // A collection is owned only when all its pieces are, and the cap is still lacking. A name
    // that no piece has is simply not owned.
    EXPECT_FALSE(wardrobe->Has(hats));
    EXPECT_FALSE(wardrobe->Has("Wig"));

    EXPECT_EQ(wardrobe->SelectRandomWearable(nullptr, true), nullptr);
    wardrobe->Unlock(bows);
    // The hat and the bow are owned by now, so the cap is the only piece left to choose and the
    // random choice has one outcome. Once that is owned too, the result is null.
    EXPECT_EQ(wardrobe->SelectRandomWearable(&category, true), &cap);
    wardrobe->Unlock(hats);
    EXPECT_EQ(wardrobe->SelectRandomWearable(&category, true), nullptr);
    EXPECT_TRUE(wardrobe->Has(hats));

    wardrobe->ClearNewlyUnlockedWearables();
    // Swaps the attached module for a fresh one, so only what is kept in the player's state
    // carries over and not what the old module remembers.
    const auto isNewAfterStart = [&] {
        pets->RemoveModule<WardrobeModule>();
        const auto again = Open();
        pets->AttachModule(again);
        return again->HasNewlyUnlockedWearable();
    };
    // Clearing the new pieces does not record which collections have been seen, so the version of
    // the bows counts as new after a start. UpdateHighestCollectionVersionSeen records it. The old
    // module can still be used for that, because the test holds it and it writes to the same
    // state.
    EXPECT_TRUE(isNewAfterStart());
    wardrobe->UpdateHighestCollectionVersionSeen();
    EXPECT_FALSE(isNewAfterStart());

    // The hat is now in two collections. A piece must belong to one only, since the module finds
    // the collection by the piece, and so it refuses to be built.
    bows.wearables.emplace_back(&hat);
    EXPECT_THROW(Open(), DuplicateKeyError);
}

TEST_F(WardrobeTest, WhatIsTriedOnHidesWhatIsWorn) {
    const DesignedPets pets(data, onePet);
    const auto wardrobe = Open();
    pets->AttachModule(wardrobe);
    auto &point = Make<AttachmentPointId>("Point");
    for (WearableDefinition *piece : {&hat, &cap, &bow}) {
        auto &attachment = Make<NewAttachmentDefinition>(piece->Name());
        // The hat and the cap share a point and can hide each other, while the bow has a point of
        // its own. Each attachment bears the name of its piece, which shownOnHead reads.
        attachment.point = piece == &bow ? &Make<AttachmentPointId>("Other") : &point;
        piece->attachments = {&attachment};
    }
    int changes = 0;
    const Connection counter = Services::Event()->AddEventHandler<OutfitChange>([&] { ++changes; });

    Outfit outfit(&pets["a"], *wardrobe, true, false);
    const auto shownOnHead = [&] {
        // Stays "nothing" if the callback does not run at once, which tells that case from "none",
        // a set without anything at this point.
        std::string name = "nothing";
        outfit.GetUpdatedAttachmentSet(
            [&](const AttachmentSet &set) { name = set.HasPoint(&point) ? set.Get(&point)->Name() : "none"; });
        return name;
    };
    EXPECT_EQ(shownOnHead(), "none");
    outfit.Equip(hat);
    outfit.Equip(bow);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(shownOnHead(), "Hat");
    // Trying on covers what is worn without changing it: the cap is seen, but the hat is still
    // equipped.
    outfit.Preview(cap);
    EXPECT_EQ(shownOnHead(), "Cap");
    EXPECT_TRUE(outfit.IsEquipped(hat));
    // The hat was not the piece tried on, yet the cap goes, since both use the head slot. The worn
    // hat is seen again.
    outfit.PreviewRemove(hat);
    EXPECT_EQ(shownOnHead(), "Hat") << "Taking off goes by the slot";
    outfit.PreviewCollection(hats);
    EXPECT_TRUE(outfit.IsPreviewed(cap)) << "The last piece for a slot is seen";
    outfit.PreviewClearAll();
    outfit.Unequip(&head);
    EXPECT_EQ(shownOnHead(), "none");
    EXPECT_TRUE(outfit.IsEquipped(bow));
    // This wardrobe has no slot for feet.
    outfit.Equip(Piece("Boots", Make<WearableSlotId>("Feet")));
    // Two pieces put on and one taken off make 3. Trying on sends no event, and neither does a
    // piece whose slot the wardrobe lacks.
    EXPECT_EQ(changes, 3);
    // The handler refers to a local variable, so it must not outlive the test.
    Services::Event()->RemoveEventHandler<OutfitChange>(counter);
}

// Uses the game's own clothes.
TEST_F(WardrobeTest, EveryPetWearsEveryPiece) {
    WardrobeModule *wardrobe = WardrobeModule::Find();
    ASSERT_TRUE(wardrobe);
    const auto &manager = *ContentLoader::Current().Load<PetAvatarManagerDefinition>("pets/Manager");
    ASSERT_EQ(manager.avatars.size(), 5);
    for (const Ref<PetDefinition> &pet : manager.avatars) {
        Ref<AvatarView> view = Instantiate(pet->GetUiView());
        Outfit &outfit = *view->GetComponentInChildren<PetAvatarViewOutfitComponent>(true)->Outfit();
        const auto settle = [&] {
            Step(5);
            return ShownOn(*view);
        };
        EXPECT_EQ(settle(), "") << pet->Name();
        for (const Ref<WearableCategoryDefinition> &category : wardrobe->AllCategories()) {
            for (const Ref<WearableCollectionDefinition> &collection : category->collections) {
                outfit.PreviewCollection(*collection);
                std::string shown = settle();
                // Each collection of the game dresses a pet with three pieces. A lower count means
                // that a piece lacks a sprite for this pet or its point on the rig.
                EXPECT_EQ(std::ranges::count(shown, ' '), 3) << pet->Name() << ": " << shown;
            }
        }
        outfit.PreviewClearAll();
        EXPECT_EQ(settle(), "");

        // A piece that is taken off before it has loaded.
        outfit.Preview(*wardrobe->GetWearable("Crown"));
        // There is no step in between, so the crown may still be loading. It must not appear once
        // it arrives.
        outfit.PreviewClearAll();
        EXPECT_EQ(settle(), "");

        // Puts on a whole costume, then a hat in place of its crown. The other pieces are taken off without waiting for
        // the hat to load.
        outfit.PreviewCollection(*wardrobe->GetCollection("Royal"));
        settle();
        outfit.Preview(*wardrobe->GetWearable("ChefHat"));
        outfit.PreviewRemove(*wardrobe->GetWearable("Pearls"));
        outfit.PreviewRemove(*wardrobe->GetWearable("RoyalCape"));
        const std::string left = settle();
        // Only the chef's hat is left: it took the crown's place, and the other two pieces came
        // off while it was loading.
        EXPECT_EQ(std::ranges::count(left, ' '), 1) << pet->Name() << ": " << left;
        Destroy(view->Host());
    }
}

TEST_F(WardrobeTest, PetsWearWhatTheirOwnPlayerHasPutOnThem) {
    WardrobeModule *wardrobe = WardrobeModule::Find();
    const auto &fox = *ContentLoader::Current().Load<PetDefinition>("pets/Fox");
    const AvatarView *view = Instantiate(fox.GetUiView());
    // The piece is put on through the module and not through the view's outfit, so this also shows
    // that a view already on screen follows the change.
    wardrobe->EquipWearable(fox, *wardrobe->GetWearable("Crown"));
    Step(5);
    EXPECT_NE(ShownOn(*view), "");
    // Another player signs in.
    Player().StateData().Remove("pets");
    Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>();
    Step(5);
    EXPECT_EQ(ShownOn(*view), "");
}

TEST_F(WardrobeTest, APieceThatCannotBeLoadedLeavesWhatIsOn) {
    WardrobeModule *wardrobe = WardrobeModule::Find();
    const auto &fox = *ContentLoader::Current().Load<PetDefinition>("pets/Fox");
    AvatarView *view = Instantiate(fox.GetUiView());
    Outfit &outfit = *view->GetComponentInChildren<PetAvatarViewOutfitComponent>(true)->Outfit();
    WearableDefinition &crown = *wardrobe->GetWearable("Crown");
    outfit.Preview(crown);
    Step(5);
    const std::string worn = ShownOn(*view);

    auto &broken = Make<NewAttachmentDefinition>("Broken");
    // Uses the crown's point and, below, its slot, so that the wig would replace the crown if it
    // could be loaded.
    broken.point = crown.attachments.front()->point;
    broken.attachmentAsset = WeakReference("wardrobe/nowhere");
    WearableDefinition &wig = Piece("Wig", *crown.slot);
    wig.attachments = {&broken};
    outfit.Preview(wig);
    Step(5);
    // The old piece stays until the new one has loaded. As the wig fails, the pet keeps the crown
    // and is not left bare.
    EXPECT_EQ(ShownOn(*view), worn);
    EXPECT_FALSE(TakeErrors().empty());

    wig.newModelAttachmentAssetReferences = {{WeakReference("wardrobe/nowhere")}};
    // When no attachment can be loaded, the callback is not called at all. The error names the
    // piece and the asset that failed, so that the faulty content can be found.
    wig.GetAttachments(true, [](const AttachmentSet::Definitions &) { ADD_FAILURE() << "There is nothing to put on"; });
    Step(5);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("WearableName:Wig;Loadables:wardrobe/nowhere;")));
}

TEST_F(WardrobeTest, OnePieceIsBoughtAtATime) {
    const DesignedPets pets(data, onePet);
    const auto wardrobe = Open();
    pets->AttachModule(wardrobe);
    const auto till = std::make_shared<FakeTill>();
    Services::Container().BindInstance<IPurchaseService>(till);
    const auto &sold = *ContentLoader::Current().Load<WearableDefinition>("wardrobe/collections/Baker#ChefHat");

    WearableSourcePurchaser<IPetAvatarManager> purchaser(sold.source);
    std::string answers;
    // Makes a callback that adds the name and "+" for success or "-" for failure, so `answers`
    // shows who was answered, how and in which order.
    const auto note = [&](const char *name) {
        return [&answers, name](bool success) { answers += std::string(name) + (success ? "+" : "-"); };
    };
    purchaser.Purchase(&hat, note("hat"));
    // The hat is still waiting for the till, so the cap is refused at once and does not reach the
    // till, which was asked only once.
    purchaser.Purchase(&cap, note("cap"));
    EXPECT_EQ(answers, "cap-");
    EXPECT_THAT(till->asked, testing::ElementsAre(static_cast<Norvex::IPurchaseContext *>(&purchaser)));
    EXPECT_EQ(purchaser.ProductId(), "costume");

    const auto item = std::make_shared<Norvex::StoreItem>();
    // The item says that it contains wearables but not which. SetItem writes the id of the wanted
    // piece into the first such reward and leaves the second without one, as a single piece was
    // asked for.
    item->Rewards = {{"Coins", 1}, {"AvatarWearable", 1}, {"AvatarWearable", 1}};
    purchaser.SetItem(item);
    EXPECT_EQ(Convert<std::string>(*item->Rewards[1].FindData("id")), "Hat");
    EXPECT_EQ(item->Rewards[2].FindData("id"), nullptr);
    wardrobe->Unlock(hat);
    // Answers the callback that has waited since the first purchase. The cap's was answered when
    // it was refused and is not called again.
    purchaser.OnComplete(true);
    EXPECT_EQ(answers, "cap-hat+");
    EXPECT_FALSE(purchaser.CanPurchase(&hat));
    // A collection can be bought as long as one of its pieces is lacking, here the cap.
    EXPECT_TRUE(purchaser.CanPurchase(&hats));
    wardrobe->Unlock(cap);
    EXPECT_FALSE(purchaser.CanPurchase(&hats));

    // With an empty source there is nothing to ask the till for, so the purchase fails at once and
    // the callback is still answered.
    WearableSourcePurchaser<IPetAvatarManager> nowhere{WearableSource()};
    nowhere.Purchase(&bow, note("bow"));
    EXPECT_EQ(answers, "cap-hat+bow-");
}

}
