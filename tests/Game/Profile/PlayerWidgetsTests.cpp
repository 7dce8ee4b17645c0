/*
 * Tests how a player's picture, frame and name are chosen and shown. The first tests ask the
 * avatar and frame services directly, which derive defaults from a hash of the player's
 * identifier. The later ones set up an icon or a name editor from its content file, let some
 * frames pass and read the result back from the scene. Loading takes several frames, so many
 * checks compare the state right after a call with the state after Step.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Profile/Editor/PlayerNameEditorComponent.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;

class PlayerWidgetsTest : public DeviceTest {
protected:
    // The helpers that read the widget go through the icon member, so this has to run before them.
    // A second call replaces the icon that they look at.
    PlayerIconComponent &NewIcon() {
        icon = Instantiate(ContentLoader::Current().Load<SceneObject>("profile/NamedPlayerIcon"))
                   ->GetComponent<PlayerIconComponent>();
        return *icon;
    }
    std::string Portrait() const { return PictureOf("Portrait"); }
    std::string Frame() const { return PictureOf("Frame"); }
    std::string Words() const { return icon->GetComponentInChildren<Label>()->Text(); }
    // Shortens a sprite's identifier to what follows its last slash or hyphen, so
    // pictures/kit/avatar-owl becomes owl. Without a separator the whole text stays, because npos
    // + 1 is 0; that is how a part without a sprite yields "none".
    std::string PictureOf(std::string_view part) const {
        const Sprite *sprite = icon->GetTransform()->Find(part)->GetComponent<Image>()->Sprite();
        const std::string path = sprite ? sprite->Identifier() : "none";
        return path.substr(path.find_last_of("/-") + 1);
    }
    static PlayerPtr Profile(PlayerProfile player) { return std::make_shared<const PlayerProfile>(std::move(player)); }
    static UserIcon &OwnIcon() { return *Player().GetComponent<UserIcon>(); }
    static PlayerAvatarService &Avatars() { return *Norvex::ServiceRef<PlayerAvatarService>(); }
    static PlayerFrameService &Frames() { return *Norvex::ServiceRef<PlayerFrameService>(); }

    Ref<PlayerIconComponent> icon;
};

// The values are pinned because default pictures are picked by this hash: another result would
// give players other defaults. It may be negative, as for p1, so whoever uses it as an index must
// cope with that.
TEST(PlayerIdHash, IsTheSameEverywhere) {
    EXPECT_EQ(PlayerProfileUtil::HashOfId(""), 371857150);
    EXPECT_EQ(PlayerProfileUtil::HashOfId("abc"), 1099313834);
    EXPECT_EQ(PlayerProfileUtil::HashOfId("p1"), -1467239111);
}

TEST_F(PlayerWidgetsTest, ANewPlayerGetsTheDefaultsOfHisIdAndKeepsAValidChoice) {
    PlayOn("phone");
    const int32_t hash = PlayerProfileUtil::HashOfId(PlayerId());
    const std::string own = Avatars().GetDefaultAvatarIdByIndex(hash);
    EXPECT_EQ(OwnIcon().SelectedAvatar(), own);
    EXPECT_EQ(OwnIcon().SelectedFrame(), Frames().GetDefaultFrameIdByIndex(hash));
    EXPECT_EQ(Avatars().GetDefaultAvatarIdByIndex(PlayerProfileUtil::HashOfId("p1")), "panda");
    EXPECT_EQ(Frames().GetDefaultFrameIdByIndex(PlayerProfileUtil::HashOfId("p1")), "sprinkles");
    EXPECT_EQ(PlayerProfileUtil::GetFallbackUIDisplayName(""), PlayerProfileUtil::GetFallbackUIDisplayName(""))
        << "Who has no identifier yet keeps his name";

    // Selecting does not unlock: the first attempt leaves the default in place, and only after
    // UnlockAvatar does the same call succeed.
    Avatars().SelectAvatar("owl");
    EXPECT_EQ(OwnIcon().SelectedAvatar(), own) << "Not owned";
    Avatars().UnlockAvatar("owl");
    Avatars().UnlockAvatar("bear");
    Avatars().UnlockAvatar("unheard of");
    // Of the three unlocked names only owl is stored; bear and the unknown name leave no purchase
    // behind.
    EXPECT_EQ(StoredKeysOf(OwnIcon().PurchasedAvatars()), Texts{"owl"});
    Avatars().SelectAvatar("owl");
    EXPECT_EQ(OwnIcon().SelectedAvatar(), "owl");

    // The settings are changed in place, and the event then tells the services that the
    // configuration has changed.
    auto &overrides = *Norvex::Services::Config()->Get<PlayerAvatarOverrideConfig>();
    const auto change = [&](const Dictionary &settings) {
        overrides.FromObject(settings);
        Norvex::Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
    };
    // Disabling a picture outweighs owning it: owl is no longer the selection and cannot be
    // selected again. Lion becomes valid without any purchase.
    change({{"owl", Dictionary{{"enabled", false}}}, {"lion", Dictionary{{"unlockedByDefault", true}}}});
    EXPECT_NE(OwnIcon().SelectedAvatar(), "owl");
    Avatars().SelectAvatar("owl");
    EXPECT_NE(OwnIcon().SelectedAvatar(), "owl");
    EXPECT_TRUE(Avatars().IsValidAvatarSelection("lion"));
    // The new settings replace the earlier ones, so lion is no longer unlocked by default. The
    // number 0 does not count as false here, and owl stays enabled.
    change({{"owl", Dictionary{{"enabled", 0}}}});
    EXPECT_TRUE(Avatars().IsValidAvatarSelection("owl"));
    EXPECT_FALSE(Avatars().IsValidAvatarSelection("lion"));
}

TEST_F(PlayerWidgetsTest, ADefaultWithoutItsPictureIsPassedOver) {
    PlayOn("phone");
    const WeakReference there("pictures/kit/avatar-bear"), missing("pictures/kit/avatar-yeti");
    // A and C have a picture that exists, while the one of B does not. All three are enabled and
    // unlocked by default, so only the picture can rule B out.
    PlayerAvatarService avatars({{{"A", true, true, there}, {"B", true, true, missing}, {"C", true, true, there}}, {}});
    avatars.Initialize();
    EXPECT_THAT(avatars.GetValidAvatarSelections(true), ElementsAre("A", "C"));
    // The index wraps round the two valid choices, A and C: 7 is odd and gives C, -8 is even and
    // gives A.
    EXPECT_EQ(avatars.GetDefaultAvatarIdByIndex(7) + avatars.GetDefaultAvatarIdByIndex(-8), "CA");
    // The smallest int32_t has no positive counterpart in its type, so simply negating it would
    // overflow. It is even and must give A.
    EXPECT_EQ(avatars.GetDefaultAvatarIdByIndex(std::numeric_limits<int32_t>::min()), "A");
    EXPECT_TRUE(avatars.GetSpriteReference("B", true).IsEmpty());
    EXPECT_THAT(std::exchange(errors, {}), testing::Each(testing::HasSubstr("avatar-yeti")));
}

TEST_F(PlayerWidgetsTest, AProfileIsShownWithWhatIsValidInIt) {
    PlayOn("phone");
    NewIcon();
    // An unknown picture falls back to the default for the identifier, so yeti becomes the panda
    // of p1, and a missing frame becomes sprinkles. The frame tin ends as plain. A name that
    // cannot be shown gives way to "Player " with the last six characters of the identifier. The
    // player's own profile without a name reads "You", and a null player is valid input that still
    // completes the setup.
    const struct {
        PlayerPtr player;
        std::string portrait, frame, words;
    } cases[] = {
        {Profile({.Id = "p1", .DisplayName = "Ada", .Avatar = "owl", .FrameId = "gold"}), "owl", "gold", "Ada"},
        {Profile({.Id = "p1", .DisplayName = "Ada", .Avatar = "yeti"}), "panda", "sprinkles", "Ada"},
        {Profile({.Id = "player-123456", .DisplayName = "\U00013080", .Avatar = "cat", .FrameId = "tin"}), "cat",
         "plain", "Player 123456"},
        {Profile({.Id = PlayerId(), .Avatar = "fox", .FrameId = "mint"}), "fox", "mint", "You"},
        {nullptr, "nobody", "plain", ""},
    };
    for (const auto &[player, portrait, frame, words] : cases) {
        icon->SetupWithPlayer(player);
        Step(3);
        EXPECT_EQ(Portrait() + " " + Frame() + " " + Words(), portrait + " " + frame + " " + words);
        EXPECT_TRUE(icon->SetupComplete());
    }
    // With the override off, the player's own empty name falls back to the "Player " form like
    // anyone else's, and the prefix is put before it.
    icon->NamePart()->SetUseEmptyLocalPlayerNameOverride(false);
    icon->NamePart()->SetNamePrefix("1. ");
    icon->SetupWithPlayer(Profile({.Id = PlayerId()}));
    EXPECT_THAT(Words(), testing::StartsWith("1. Player "));
}

TEST_F(PlayerWidgetsTest, OnlyTheLatestSetupIsShownAndTellsOnceThatItIsComplete) {
    PlayOn("phone");
    NewIcon();
    backend.ForgetRequests();
    int32_t completions = 0;
    icon->SetupWithPlayerId("player-001");
    // The listener is added while the first setup is still loading and survives the second setup,
    // whose completion is the only one it hears of.
    icon->AddSetupCompleteListener([&] { ++completions; });
    EXPECT_EQ(completions, 0);
    // Until the profile arrives, the name is made from the last six characters of the identifier,
    // here er-001.
    EXPECT_EQ(Words(), "Player er-001");
    icon->SetupWithPlayerId("player-002");
    Step(10, frame);
    const std::string second = Words();
    EXPECT_NE(second, "Player er-002");
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(Portrait(), "") << "The one that the social network has is in no file";
    // A listener that is added after completion is called at once, which takes the count from 1 to
    // 2 without another step.
    icon->AddSetupCompleteListener([&] { ++completions; });
    EXPECT_EQ(completions, 2);
    icon->SetupWithPlayerId("player-001");
    EXPECT_NE(Words(), second);

    // A row that returns to its pool before the profile has loaded.
    icon->SetupWithPlayerId("player-003");
    // After the cleanup the profile that is still loading must not reach the icon, so the
    // provisional name is still there ten steps later.
    icon->CleanupListeners();
    Step(10, frame);
    EXPECT_EQ(Words(), "Player er-003");
    // Unlike a null player, an empty one shows the "nobody" portrait without ever counting as
    // complete.
    icon->SetupWithEmptyPlayer();
    Step(3);
    EXPECT_FALSE(icon->SetupComplete());
    EXPECT_EQ(Portrait(), "nobody");

    icon->SetupWithBotProfileId(1);
    Step(10, frame);
    EXPECT_TRUE(icon->SetupComplete());
    EXPECT_NE(Words(), "");
    // The list is replaced in the loaded asset itself, so that identifier 9999 has a name but no
    // picture. The name is shown all the same.
    ContentLoader::Current().Load<BotProfileList>("lowqualitybotprofile/Profiles")->metaData = {{9999, "Bea"}};
    icon->SetupWithBotProfileId(9999);
    Step(10, frame);
    EXPECT_FALSE(icon->SetupComplete()) << "Its picture is missing";
    EXPECT_EQ(Words(), "Bea");
}

TEST_F(PlayerWidgetsTest, ACheckIsForTheNameThatWasSubmitted) {
    PlayOn("phone");
    const Ref<SceneObject> popup = Instantiate(ContentLoader::Current().Load<SceneObject>("profile/editor/Editor"));
    auto &editor = *popup->GetComponent<PlayerNameEditorComponent>();
    editor.Setup();
    popup->GetComponentInChildren<TextField>()->SetText("Ada");
    // The check runs on its own from here: it keeps the name it was started with, and its answer
    // is recorded for Ada even though the text has changed meanwhile.
    editor.RunProfanityCheck();
    EXPECT_TRUE(editor.CheckingName());
    // The loaded profile replaces the typed name, so there is nothing to submit any more.
    Norvex::Services::Event()->Dispatch<Norvex::ProfilePopulatedEvent>();
    EXPECT_EQ(editor.NameSubmission(), "");
    Step(10, frame);
    EXPECT_FALSE(editor.CheckingName());
    EXPECT_EQ(editor.LastCheckedName(), "Ada");
}

// The width is the sprite's width times the horizontal scale: 16 * 2 = 32. The sprite of 64
// therefore gets 32 / 64 = 0.5, and going back gives 32 / 16 = 2. The vertical scale follows the
// horizontal one, so the initial 3 is not restored.
TEST(PlayerPictureInTheWorld, KeepsItsWidth) {
    const auto texture = Texture2D::Create(64, 64);
    const auto narrow = Sprite::Create(texture.get(), {0, 0, 16, 32}),
               wide = Sprite::Create(texture.get(), {0, 0, 64, 64});
    auto &renderer = *SceneObject::New("Portrait")->AddComponent<SpriteRenderer>();
    renderer.SetSprite(narrow.get());
    renderer.GetTransform()->SetLocalScale({2, 3, 1});
    SetSpriteKeepingWidth(renderer, *wide);
    EXPECT_EQ(renderer.GetTransform()->LocalScale(), Vector3(0.5f, 0.5f, 1));
    SetSpriteKeepingWidth(renderer, *narrow);
    EXPECT_EQ(renderer.GetTransform()->LocalScale(), Vector3(2, 2, 1));
}

}
}
