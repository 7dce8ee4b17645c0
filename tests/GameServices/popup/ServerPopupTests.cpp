/*
 * Runs server-described popups from the event description to the finished scene object, with a
 * local backend that serves the pictures. The factory lists the files an event needs, has them
 * fetched and builds a popup, whose pictures then load over the following frames. Two kinds of
 * factory are covered: one finds its files in the download folder, which the tests fill
 * themselves, and the other downloads them and keeps them in the disk cache. Callers therefore
 * have to get the files first, then build, and wait for the loaded or failed event before they
 * show anything.
 */
#include "Foundation/Files.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/cache/CacheManager.h"
#include "GameServices/data/Data.h"
#include "GameServices/dlc/NotedAdapter.h"
#include "GameServices/net/Network.h"
#include "GameServices/popup/FileCachePopup.h"
#include "GameServices/popup/FileCachePopupFactory.h"
#include "GameServices/system/SystemServices.h"
#include "GameServices/util/HostsideSceneObjectFactory.h"
#include "Hostside/Window/Screen.h"

namespace gs::popup {

using testing::ElementsAre;

// Sets up services, backend and screen before the client starts. Each test then calls Begin once
// with the object factory it is about.
class ServerPopups : public GSClientTest {
protected:
    ServerPopups() {
        Use("gs.dlc.DLCAdapter", "gs.dlc.NotedAdapter");
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        descriptor.Set("config0", Tree("{__gs: {cache: {enabled: true, maxUsage: 1000000}}}"));
        // A request for broken.svg succeeds and claims to be a picture, so the failure shows up
        // only when the content is decoded.
        backend.Steer()->OnPath("GET", "/popups/{name}", [](const StandIns::Request &request) {
            const std::string &name = request.arguments.at("name");
            return StandIns::Answer::OfBytes(name == "broken.svg" ? "no picture" : Picture, "image/svg+xml");
        });
        Screen::SetSize({1080, 1920});
    }

    // 80 by 40 units, which the size of the button is later derived from.
    static constexpr const char *Picture = R"(<svg xmlns="http://www.w3.org/2000/svg" width="80" height="40"/>)";

    // Starts the client first, because the popup factory is initialised with the client's
    // services.
    PopupFactory &Begin(util::GSSceneObjectFactory &&objects) {
        EXPECT_TRUE(Start());
        return objects.GetPopupFactory()->init(Service<system::SystemServices>(), Service<cache::CacheManager>(),
                                               Service<dlc::DLC>(), Service<net::Network>());
    }
    std::string Address(std::string_view name) const { return Format("{0}/popups/{1}", backend.Address(), name); }
    // The popup is wider than the screen, which forces scaling. The card serves as image and as
    // the button's hit picture, and the button has a width but no height.
    Dictionary Event() const {
        const List assets{Dictionary{{"type", "img"}, {"url", Address("card.svg")}, {"width", 500}, {"height", 300}},
                          Dictionary{{"type", "btn"},
                                     {"id", "yes"},
                                     {"url", Address("yes.svg")},
                                     {"hitUrl", Address("card.svg")},
                                     {"width", 7},
                                     {"x", 5}}};
        return {{"popup", Dictionary{{"x", 5}, {"width", 1200}, {"height", 400}, {"assets", assets}}}};
    }
};

TEST_F(ServerPopups, AreBuiltOnceTheirPicturesAreOnTheDevice) {
    PopupFactory &factory = Begin(util::HostsideDLCSceneObjectFactory());
    const std::vector<std::string> files = factory.getFilesForEvent(Event());
    // The list follows the assets and keeps duplicates, so the card appears twice.
    EXPECT_THAT(files, ElementsAre(Address("card.svg"), Address("yes.svg"), Address("card.svg")));
    // Without the files there is no popup yet, and that is a null result rather than an error.
    EXPECT_EQ(factory.build("sale", Event()), nullptr);
    factory.updateFileCache({files[0]});
    Wait(1);
    // The adapter only notes the request. Its manifest maps the address to a name under popups/,
    // which is where the factory looks for the file.
    EXPECT_THAT(dlc::NotedAdapter::starts,
                ElementsAre(R"(crm {"manifest":{"dlc":{"contentUrl":"","files":[{"urlname":")" + files[0] +
                            R"(","name":"popups/card.svg"}]}}} 1 True)"));
    // Does what the download would have done.
    for (const char *name : {"popups/card.svg", "popups/yes.svg"}) {
        const auto place = dlc::DownloadFolder::PlaceOf(name).value();
        std::filesystem::create_directories(place.parent_path());
        WriteFile(place, Picture);
    }

    const Ref<Popup> popup = factory.build("sale", Event());
    ASSERT_TRUE(popup);
    std::vector<std::string> heard;
    // The handlers can be added after build, because loading finishes only in later frames.
    popup->PopupLoaded.Add([&](const PopupEventArgs &args) { heard.push_back(args.Data.IsNull() ? "loaded" : "?"); });
    popup->onPopupShown.Add([&] { heard.push_back("shown"); });
    popup->onButtonClick.Add([&](const ButtonClickArgs &args) { heard.push_back(args.id); });
    EXPECT_FALSE(popup->isLoaded());
    Wait(0.5);
    ASSERT_TRUE(popup->isLoaded());

    // 1200 pixels do not fit, 1080 do. The x of 4.5 is rounded to the even neighbour.
    EXPECT_DOUBLE_EQ(popup->scale(), 0.9);
    EXPECT_EQ(popup->width(), 1080);
    EXPECT_EQ(popup->x(), 4);
    // Positions set from outside are screen pixels and are not scaled again.
    popup->SetX(100);
    EXPECT_EQ(popup->x(), 100);

    popup->show();
    Step();
    // The button's picture of 80 by 40 is scaled by 1080 / 1200 = 0.9 as well, which gives 72 by
    // 36.
    const SceneObject *yes = SceneObject::Find("ServerPopup-sale/Window/yes");
    ASSERT_TRUE(yes);
    // The button has no height of its own, so it is as large as its picture.
    EXPECT_EQ(yes->GetComponent<RawImage>()->GetRectTransform()->Size(), Vector2(72, 36));
    yes->GetComponent<Hostside::Button>()->Click();
    popup->hide();
    EXPECT_FALSE(yes->IsActiveInHierarchy());
    EXPECT_THAT(heard, ElementsAre("loaded", "shown", "yes"));

    // A second Dispose must do no harm. After the next steps the object is gone and its texture
    // released, but the files on the device stay valid for another popup.
    popup->Dispose();
    popup->Dispose();
    Step(2);
    EXPECT_FALSE(popup);
    EXPECT_EQ(factory.getLoadedFile<Texture>(Address("card.svg")), nullptr);
    EXPECT_TRUE(factory.filesValid(files));
}

// Covers problems that appear only after build has returned a popup: an unknown asset type with a
// good picture, and a known type whose file is no picture.
TEST_F(ServerPopups, TellWhenTheyCantBeBuiltAfterAll) {
    PopupFactory &factory = Begin(util::HostsideDLCSceneObjectFactory());
    for (const auto &[name, content] : {std::pair("card", Picture), {"broken", "no picture"}}) {
        const auto place = dlc::DownloadFolder::PlaceOf(Format("popups/{0}.svg", name)).value();
        std::filesystem::create_directories(place.parent_path());
        WriteFile(place, content);
    }
    for (const auto &[type, picture] : {std::pair("film", "card.svg"), {"img", "broken.svg"}}) {
        const List assets{Dictionary{{"type", type}, {"url", Address(picture)}}};
        const Dictionary event{{"popup", Dictionary{{"width", 5}, {"height", 5}, {"assets", assets}}}};
        const Ref<Popup> popup = factory.build("sale", event);
        ASSERT_TRUE(popup);
        int failures = 0;
        // Disposing the popup inside its own event must work, and the event must come exactly
        // once.
        popup->PopupLoadFailed.Add([&](const PopupEventArgs &) {
            ++failures;
            popup->Dispose();
        });
        Wait(0.5);
        EXPECT_EQ(failures, 1) << type;
        EXPECT_FALSE(popup) << type;
    }
    // The file exists on the device, but it no longer counts as valid since it could not be
    // decoded.
    EXPECT_FALSE(factory.filesValid({Address("broken.svg")}));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(testing::HasSubstr("Can't build sale"), testing::HasSubstr("Invalid asset type - film")));
}

TEST_F(ServerPopups, BrokenDescriptionsLeaveNothingBehind) {
    PopupFactory &factory = Begin(util::HostsideDLCSceneObjectFactory());
    // An event without a description simply needs no files. An interactive popup needs its own
    // address and that of its deactivate button.
    EXPECT_THAT(factory.getFilesForEvent(nullptr), testing::IsEmpty());
    EXPECT_THAT(factory.getFilesForEvent(Tree("{popup: {type: 'interactive', url: 'a', deactivateBtn: {url: 'b'}}}")),
                ElementsAre("a", "b"));
    // No popup at all, no height, no assets, and an asset without an address. Each is refused by
    // build itself, unlike the problems that show up during loading.
    for (const char *event : {"{}", "{popup: {width: 5, assets: []}}", "{popup: {width: 5, height: 5}}",
                              "{popup: {width: 5, height: 5, assets: [{type: 'pic'}]}}"})
        EXPECT_THROW(factory.build("broken", Tree(event)), APIError) << event;
    // A panel without assets has nothing to display or to wait for, so it is loaded at once.
    const Popup *panel = factory.build("panel", Tree("{popup: {type: 'sale_panel', width: 5, height: 5, assets: []}}"));
    EXPECT_FALSE(panel->hasDisplayObject());
    EXPECT_TRUE(panel->isLoaded());
    // Gives removed objects a frame to go away before the stage is searched for leftovers.
    Step();
    EXPECT_EQ(Stage::Current().FindComponents<FileCachePopup>().size(), 0);
}

TEST_F(ServerPopups, OnTheWebTheyKeepTheirPicturesInTheDiskCache) {
    PopupFactory &factory = Begin(util::HostsideSceneObjectFactory());
    const std::vector<std::string> files = factory.getFilesForEvent(Event());
    // Files that were never requested are neither valid nor invalid, so the question itself is an
    // error.
    EXPECT_THROW(factory.filesValid(files), data::DataError);
    const auto comes = [&](auto condition) {
        // Files are read and written in real time, so the limit is in real time, too.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        // The steps are tiny, so the simulated clock hardly moves while real file access goes on,
        // and pictures are not dropped from memory for being old.
        while (!condition() && std::chrono::steady_clock::now() < limit)
            Step(1, TimeSpan::FromTicks(100));
        // Asks once more, so running into the limit gives false and fails the expectation.
        return condition();
    };
    const auto isLoaded = [&] { return factory.filesLoaded(files); };
    // The button's picture fails at first, which makes the whole set invalid. The second update
    // asks for it again but leaves the card alone, as the single request for it shows.
    backend.AddFault("yes.svg", StandIns::Fault::Status(500));
    factory.updateFileCache(files);
    EXPECT_TRUE(comes([&] { return !factory.filesValid(files); }));
    factory.updateFileCache(files);
    EXPECT_TRUE(comes(isLoaded));
    EXPECT_EQ(backend.Requests("card.svg").size(), 1);

    // After some minutes the pictures are only on the disk, until a popup loads them again.
    Step(240, TimeSpan::FromSeconds(1));
    EXPECT_TRUE(comes([&] { return !isLoaded(); }));
    const Ref<Popup> popup = factory.build("sale", Event());
    EXPECT_TRUE(comes([&] { return popup->isLoaded(); }));
    // Still one request, so the popup took the card from the disk and not from the backend.
    EXPECT_EQ(backend.Requests("card.svg").size(), 1);

    // The download succeeds, but the content is no picture, so the file becomes invalid and does
    // not count as loaded.
    const std::vector<std::string> broken{Address("broken.svg")};
    factory.updateFileCache(broken);
    EXPECT_TRUE(comes([&] { return !factory.filesValid(broken); }));
    EXPECT_FALSE(factory.filesLoaded(broken));
}

}
