/*
 * Tests a client's surroundings: start and end, timers, app events, files and the link to a
 * companion tool. Services are swapped with Use before the client that needs them is started, and
 * Step or Wait then runs the frames in which queued work is done. Callbacks note what they were
 * told in a shared list, so a test can check order as well as content. Where work runs on other
 * threads, the tests wait on a promise instead of on frames.
 */
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Foundation/Preferences.h"
#include "GameServices/APIError.h"
#include "GameServices/Client.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/companion/CompanionDisplay.h"
#include "GameServices/companion/CompanionUtils.h"
#include "GameServices/companion/Socket.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/services/ClientInformation.h"
#include "GameServices/system/HostsideSystemAdapter.h"
#include "GameServices/system/SystemJSRouter.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Scene/EventList.h"
#include "OstrelSdk/OstrelService.h"

#include <arpa/inet.h>
#include <future>

namespace gs::system {

using testing::ElementsAre;

class ClientSystem : public GSClientTest {
protected:
    // Replaces the state manager with one that does nothing, as these tests are not about state.
    ClientSystem() { Use("gs.state.StateManager", "gs.state.NullStateManager"); }
    SystemServices &Sys() { return Service<SystemServices>(); }

    std::vector<std::string> heard;
};

TEST_F(ClientSystem, TheDeviceIsKnownByTheIdentifierThatTheAppKeeps) {
    using namespace Kelvane::CommonSdk;
    HostCommonService::Init(CommonSettingsBuilder::Create("tarrowby").Build());
    const std::string device(32, 'A');
    // Must be stored before the service and the client start, so that they find this identifier in
    // the preferences.
    Preferences::Current().SetText(Kelvane::OstrelSdk::StoredPrefsOstrelPersister::Key, device);
    Kelvane::OstrelSdk::OstrelService::Init();
    ASSERT_TRUE(Start());
    EXPECT_EQ(Sys().DeviceInfo().Ostrel(), device);
}

TEST_F(ClientSystem, ClientsStartSideBySideAndEndInTheirOwnCallbacks) {
    EXPECT_THROW(GS::Init(Dictionary(), [] {}), APIError);
    // A value given before the start is held for the client to come, whereas "late", given while
    // the client runs, does not reach it.
    GS::Debug("early", 1);
    ASSERT_TRUE(Start());
    GS::Debug("late", 1);
    EXPECT_EQ(Service<debug::Debug>().GetDebug("early"), Value(1));
    EXPECT_TRUE(Service<debug::Debug>().GetDebug("late").IsNull());
    EXPECT_THROW(Start(), APIError);
    GS::Init(descriptor, [] {}, "second");
    auto &second = GS::GetInjector("second")->GetService<SystemServices>();
    EXPECT_EQ(second.PersistentDataPath(), Sys().PersistentDataPath() / "second");
    // A store moves what it finds in an alternative folder into its own, so listing the first
    // client's folder here would let the second take its files.
    EXPECT_THAT(second.AlternativePersistentDataPaths(), testing::Not(testing::Contains(Sys().PersistentDataPath())));

    // A weak pointer, so that the test itself does not keep the client alive.
    const std::weak_ptr<Client> api = GS::GetAPI();
    // The client is ended from within its own timer. The timer queued behind it is due in the same
    // frame but must not run any more.
    Sys().DelayedExecution(0, [] { GS::Reset(std::nullopt); });
    Sys().DelayedExecution(0, [&] { heard.push_back("after the end"); });
    Step();
    EXPECT_THROW(GS::Api(), APIError);
    // Api() already throws, but the object lives on until the next frame, because its own callback
    // was still running when it was ended.
    EXPECT_FALSE(api.expired());
    Step();
    EXPECT_TRUE(api.expired() && heard.empty() && GS::GetAPI("second"));
}

TEST_F(ClientSystem, TheFutureOfAStartSaysWhetherTheClientCameUp) {
    using namespace Kelvane::CommonSdk;
    HostCommonService::Init(CommonSettingsBuilder::Create("tarrowby").Build());
    const auto started = GS::Init(descriptor, std::nullopt);
    // Comes after the first Init, so that the changed bootstrap and its failing request are meant
    // for the second client alone.
    Use("gs.bootstrap.Bootstrap", "gs.bootstrap.ServerBootstrap");
    backend.AddFault("/sbs", StandIns::Fault::Status(500));
    const auto refused = GS::Init(descriptor, "refused");
    Wait(0.5);
    EXPECT_TRUE(started->Value());
    EXPECT_FALSE(refused->Value() || GS::GetAPI("refused"));
}

TEST_F(ClientSystem, TimersRunByTheirTimeInALaterFrame) {
    Start();
    const auto say = [&](const char *word) { return Action([this, word] { heard.push_back(word); }); };
    Sys().DelayedExecution(30, say("late"));
    // An exception from a timer is logged as one error and does not stop the timers after it.
    Sys().DelayedExecution(0, [] { throw Error("timer"); });
    Sys().DelayedExecution(0, [&] { Sys().DelayedExecution(0, say("nested")); });
    // DelayedExecution returns an action that cancels the timer, and it is called here at once.
    Sys().DelayedExecution(0, say("canceled"))();
    // The temporary thread is joined at the end of this statement, so its request is in before the
    // first frame. "nested" is requested only during that frame and therefore comes after
    // "foreign".
    std::jthread([&sys = Sys(), action = say("foreign")] { sys.DelayedExecution(0, action); });
    Wait(0.01);
    EXPECT_THAT(heard, testing::IsEmpty());
    EXPECT_EQ(TakeErrors().size(), 1);
    Wait(0.01);
    EXPECT_THAT(heard, ElementsAre("foreign", "nested"));
    Wait(0.01);
    EXPECT_EQ(heard.back(), "late");
}

TEST_F(ClientSystem, LinksAreKeptForLateSubscribersButPausesAreNot) {
    struct Activity : IDeeplinkActivity {
        std::vector<std::string> TakeDeeplinks() override { return {"app://start"}; }
        void SetGameObject(const std::string &name) override { receiver = name; }
        std::string receiver;
    };
    const auto activity = std::make_shared<Activity>();
    // Must be set before Init, so that the client can fetch the waiting link and tell the activity
    // which scene object receives later ones.
    HostsideSystemAdapter::SetDeeplinkActivity(activity);
    GS::Init(descriptor, [] {});
    Sys().OnBackground.Add([&] { heard.push_back("background"); });
    // This pause comes before the client's first frame. Its subscriber hears nothing of it, then
    // or later; the single "background" stems from the pause at the end.
    Stage::Current().SetPaused(true);
    Stage::Current().SetPaused(false);
    Sys().OnDeeplink.Add([&](const std::string &link) { heard.push_back(link); });
    Step();
    // The first link has already come through TakeDeeplinks. Sent again as a message, it is not
    // reported twice.
    for (const char *link : {"app://start", "app://later"})
        SendMessage(activity->receiver, "DeeplinkCalled", link);
    Stage::Current().SetPaused(true);
    EXPECT_THAT(heard, ElementsAre("app://start", "app://later", "background"));
}

TEST_F(ClientSystem, TheChosenLocaleAndTheBrowserReachTheInformation) {
    Start();
    Sys().SetGameLocale("fr");
    auto *router = SceneObject::New("Page")->AddComponent<SystemJSRouter>();
    router->Info = &Service<services::ClientInformation>();
    // The text names three browsers. Edg must win over Chrome and Safari, which Edge also lists.
    router->OnReceiveUserAgent("Chrome/120.0 Safari/537.36 Edg/12");
    // The information is read from the restarted client, so both the locale and the browser must
    // outlast the one that was told of them.
    Restart();
    const Dictionary map = Service<services::ClientInformation>().GetMap();
    EXPECT_EQ(Json::Stringify(List{map["locale"], map["browserName"], map["browserVersion"]}), R"(["fr","Edge","12"])");
}

TEST_F(ClientSystem, WithoutFramesTimersRunOnAThread) {
    Use("gs.system.SystemServices", "gs.system.DefaultSystemServices");
    Use("gs.store.Store", "gs.store.MemoryStore");
    Use("gs.net.Network", "gs.net.OfflineNetwork");
    std::promise<bool> isMainThread;
    GS::Init(descriptor, [&] { isMainThread.set_value(Sys().IsMainThread()); });
    // get() blocks the main thread, so no frame can run meanwhile. A start that needed one would
    // hang here.
    EXPECT_FALSE(isMainThread.get_future().get());
}

TEST_F(ClientSystem, FilesReportTheirFailuresAndKeepWhatIsThere) {
    Start();
    auto &files = Service<file::FileSystem>();
    std::promise<Bytes> read;
    // Reading starts from the write's success event, so the file is sure to exist. The folders
    // sub/dir are created by the write.
    files.FileWriteSuccess.Add([&](const file::FileEventArgs &args) { files.Read(args.Path); });
    files.FileReadSuccess.Add([&](const file::FileEventArgs &args) { read.set_value(*args.Buffer); });
    files.Write("sub/dir/a", std::make_shared<Bytes>(Bytes{'a'}));
    EXPECT_THAT(read.get_future().get(), ElementsAre('a'));

    files.WriteAllBytes("b", "b");
    // Neither move may touch "b": the first is not allowed to overwrite, and the second has no
    // source, though it may overwrite.
    files.Move("sub/dir/a", "b", false);
    files.Move("missing", "b", true);
    EXPECT_EQ(files.ReadAllText("b"), "b");
    EXPECT_FALSE(files.OpenRead("missing", false, false));
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Error moving file missing to b")));
    // The last argument decides whether a missing file gives an empty result or an exception.
    EXPECT_THROW(files.OpenRead("missing", false, true), Error);
    files.Move("sub/dir/a", "b", true);
    EXPECT_EQ(files.ReadAllText((Folders::PersistentData() / "b").string()), "a");

    files.SetEnabled(false);
    files.FileDeleteFailure.Add([&](const file::FileEventArgs &args) { heard.push_back(MessageOf(args.Error)); });
    files.Delete("b");
    // A disabled file system denies even a file that was there a moment ago, and Delete reports
    // its failure through the event instead of throwing.
    EXPECT_FALSE(files.Exists("b"));
    EXPECT_THAT(heard, ElementsAre("FileSystem not enabled"));
}

TEST_F(ClientSystem, ACompanionFindsTheClientAndCommandsIt) {
    using namespace companion;
    Use("gs.companion.CompanionService", "gs.companion.UDPCompanionService");
    descriptor.Set("config0", Tree("{shop: {open: true, size: 3}, other: 1}"));
    Start();
    Bytes buffer(1000);
    const auto text = [&](ssize_t size) { return std::string(ByteView(buffer).Text().substr(0, size)); };

    // The two sides use different loopback addresses, so both can bind the same port number. The
    // answer goes to the listening socket, not to the one that called.
    Socket listening(Socket::Protocol::Udp), calling(Socket::Protocol::Udp);
    listening.Bind("127.0.0.2", CompanionSetting::PELLOQ_COMPANION_PORT);
    calling.Bind("127.0.0.2", 0);
    calling.Connect("127.0.0.1", CompanionSetting::PELLOQ_COMPANION_PORT);
    calling.Send(CompanionUtils::Frame(Tree("{signature: 'companion', id: 'companion'}")));
    Step(2);
    EXPECT_THAT(text(listening.Receive(buffer).value()), testing::HasSubstr(R"({"id":"gs","gameId":"tarrowby")"));

    const int door = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    // Listening without a bind lets the system choose a free port, which getsockname then reads.
    // It comes in network byte order, hence the ntohs below.
    listen(door, 1);
    getsockname(door, reinterpret_cast<sockaddr *>(&address), &size);
    const Dictionary connect = Tree("{signature: 'companion', id: 'connect', ip: '127.0.0.1'}");
    connect.Set("port", ntohs(address.sin_port));
    calling.Send(CompanionUtils::Frame(connect));
    Step(2);
    // The door does not block, so the client must have connected during the two steps before;
    // otherwise accept returns -1.
    const int link = accept(door, nullptr, nullptr);
    close(door);
    const auto &display = *SceneObject::Find("gsUDPCompanionService")->GetComponent<CompanionDisplay>();
    EXPECT_TRUE(display.Visible());

    MemoryStream commands, replies;
    for (const char *json : {"{id: 'update', overlay: {shop: {size: 4}}}", "{id: 'ping'}",
                             "{id: 'readConfiguration', keyPaths: {shop: {size: true}, none: true}}"})
        commands.Write(CompanionUtils::Frame(Tree(json)));
    // The update gets no reply. The configuration holds just what was asked for, with the overlaid
    // size 4 in place of 3, and leaves out the unknown key.
    for (const char *json : {"{id: 'pong'}", "{id: 'configuration', config: {shop: {size: 4}}}"})
        replies.Write(CompanionUtils::Frame(Tree(json)));
    const std::span<const uint8_t> all = commands.Content();
    // The cuts at 2 and 11 bytes ignore where frames begin, so the receiver has to join pieces and
    // also split several frames that arrive together.
    for (const auto piece : {all.first(2), all.subspan(2, 9), all.subspan(11)}) {
        send(link, piece.data(), piece.size(), 0);
        Step(3);
    }
    // Limits the wait for the replies, so that a missing one fails the comparison instead of
    // blocking for good.
    const timeval patience{.tv_sec = 5};
    setsockopt(link, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    EXPECT_EQ(text(recv(link, buffer.data(), replies.Length(), MSG_WAITALL)), ByteView(replies.Content()).Text());
    close(link);
    Step(2);
    EXPECT_FALSE(display.Visible());
}

}
