/*
 * Tests how players' pictures are downloaded, cropped and kept, how an image falls back to its
 * default picture, and how a texture is scaled. The test backend answers each picture's path with
 * a scripted reply, and stepping the frames lets downloads and loads finish. Callbacks are counted
 * because they show when a registration is done, whether it worked or not.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/Accounts/IGameUser.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"
#include "Game/UI/Sprites/TextureExtensions.h"
#include "Hostside/Web/ServerRoot.h"
#include "StandIns/Backend/TestBackend.h"

namespace Tarrowby {
namespace {

// Only the ID and the picture matter to these tests. The picture is either an address to download
// from or a weak reference to an asset, and both kinds are used below.
struct PicturedUser : IGameUser {
    std::string FirstName() const override { return {}; }
    std::string FullName() const override { return {}; }
    std::string AirShipID() const override { return {}; }
    PicturedUser(std::string id, Picture picture) : id(std::move(id)), picture(std::move(picture)) {}
    std::string ID() const override { return id; }
    Picture UserPicture() const override { return picture; }
    std::string id;
    Picture picture;
};

struct SpritesTest : Norvex::PieceTest {
    SpritesTest() { Norvex::Services::Container().BindInstance(std::make_shared<Norvex::AssetService>()); }
};

TEST_F(SpritesTest, APlayersPictureIsAskedForAgainAfterAFailureAndThenKept) {
    using StandIns::Fault;
    TestBackend backend;
    // The reply claims to be a PNG whatever the bytes are. So "no picture" arrives as a good
    // download and fails only when it is decoded.
    const auto answer = [](const std::string &bytes) {
        return Fault::Scripted(StandIns::Answer::OfBytes(bytes, "image/png"));
    };
    const PicturedUser ann("ann", SocialPicture{ServerRoot::Fill("{server}/ann.png")});
    int calls = 0, events = 0;
    Norvex::Services::Event()->AddEventHandler<KingOfTheIslandReadyEvent>([&] { ++events; });
    SocialSpriteUtility::OnScreenUserIds() = {"ann"};
    // Two ways to fail: the server refuses, or the bytes aren't an image. Each must log one error
    // and leave no sprite, so that the next registration asks the server again.
    for (const Fault &failure : {Fault::Status(404), answer("no picture")}) {
        backend.AddFault("/ann.png", failure, 1);
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(ann, [&] { ++calls; });
        Step(3);
        EXPECT_EQ(TakeErrors().size(), 1u);
        EXPECT_FALSE(SocialSpriteUtility::GetSpriteForGameUser("ann"));
    }
    // The callback comes after a failure too, once per registration.
    EXPECT_EQ(calls, 2);

    // Two replies are ready because the second registration starts before the first is done. Only
    // the later one calls back, which takes the count from 2 to 3.
    backend.AddFault("/ann.png", answer(Texture2D::Create(8, 4)->EncodeToPng()), 2);
    for (int i = 0; i < 2; ++i)
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(ann, [&] { ++calls; });
    Step(3);
    EXPECT_EQ(calls, 3) << "The overtaken download doesn't call back";
    EXPECT_EQ(events, 1);
    EXPECT_EQ(Ref(SocialSpriteUtility::GetSpriteForGameUser("ann"))->Rect(), Rect(0, 0, 8, 4));
    // No frame is stepped before the next check, so a picture that is already kept must call back
    // within the call itself.
    SocialSpriteUtility::RegisterSocialSpriteFromGameUser(ann, [&] { ++calls; });
    EXPECT_EQ(calls, 4);

    // This user is a temporary that is gone after the statement, while the picture gets five more
    // frames to load. The utility therefore can't rely on a reference to the user.
    SocialSpriteUtility::RegisterSocialSpriteFromGameUser(PicturedUser("bob", WeakReference("pictures/ui/coin")));
    Step(5);
    EXPECT_EQ(Ref(SocialSpriteUtility::GetSpriteForGameUser("bob"))->Name(), "coin");
}

TEST_F(SpritesTest, PicturesThatArriveTogetherAreCroppedInDifferentFrames) {
    TestBackend backend;
    const std::string picture = Texture2D::Create(8, 4)->EncodeToPng();
    backend.AddFault("/friend.png", StandIns::Fault::Scripted(StandIns::Answer::OfBytes(picture, "image/png")), 3);
    int count = 0;
    for (const char *id : {"1", "2", "3"})
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(
            PicturedUser(id, SocialPicture{ServerRoot::Fill("{server}/friend.png")}), [&] { ++count; });
    // Stops after 100 frames, so a picture that never comes fails the last check instead of
    // hanging the test.
    for (int frame = 0; frame < 100 && count < 3; ++frame) {
        const int before = count;
        Step();
        // At most one picture may be finished per frame, even if all three downloads arrive
        // together. This spreads the cropping out.
        EXPECT_LE(count, before + 1);
    }
    EXPECT_EQ(count, 3);
}

TEST_F(SpritesTest, TheDefaultPictureStandsUntilTheLatestOneHasCome) {
    WeakReferenceImage view;
    view.image = Add<Image>({});
    view.defaultSprite = ContentLoader::Current().Load<Sprite>("pictures/ui/lock");
    view.LoadAndSetSprite(WeakReference("pictures/ui/coin"));
    // An empty reference overtakes the load of the coin. The five frames give the coin time to
    // arrive, and it must not replace the lock.
    view.LoadAndSetSprite({});
    Step(5);
    EXPECT_EQ(view.image->Sprite()->Name(), "lock");
    view.LoadAndSetSprite(WeakReference("pictures/ui/heart"));
    Step(5);
    EXPECT_EQ(view.image->Sprite()->Name(), "heart");
}

TEST_F(SpritesTest, AScaledTextureTakesTheNearestPixels) {
    const Color32 red(255, 0, 0), blue(0, 0, 255);
    const Owned<Texture2D> texture = Texture2D::Create(2, 2);
    texture->SetPixels({red, blue, blue, red});
    Texture2DExtensions::Scale(*texture, 4, 2);
    // Each pixel is doubled in width and the rows stay apart: red, blue becomes red, red, blue,
    // blue. A filter that blends would give mixed colours in between.
    EXPECT_EQ(texture->Pixels(), (std::vector{red, red, blue, blue, blue, blue, red, red}));
}

}
}
