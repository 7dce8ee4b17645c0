/*
 * Tests the configuration made of named roots, which is stored as a base archive from the app,
 * transforms from the backend that turn the base into a newer version, and a whitelist of changes
 * for one player. A poll obtains a token and a whitelist name, redeems them for archives, and
 * switches over once that has succeeded. The fixture ships a base and gives the backend newer
 * roots, so the value of "lives" tells which layer is in effect. Tests shared by the four client
 * variants come first, followed by those for a single variant and for the token format.
 */
#include "Foundation/FileStream.h"
#include "GameServices/APIError.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/configurationv2/AbstractConfigurationV2.h"
#include "GameServices/configurationv2/Token.h"
#include "GameServices/configurationv2/TypedRoots.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/msgpack/Documents.h"
#include "GameServices/services/ClientInformation.h"
#include "StandIns/Backend/Archive.h"
#include "StandIns/Backend/Protocol/ConfigurationTokens.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace gs::configurationv2 {
namespace {

namespace fs = std::filesystem;
using StandIns::Answer;
using StandIns::ConfigurationTokens;
using StandIns::Fault;
using StandIns::LiveConfiguration;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;
using Code = ConfigResult::Code;

// The app's own configuration has one root, "game", where "lives" is 5. The backend's newer one has 6 there, and a
// second root, "shop".
struct Roots : GSClientTest {
    // The variant is part of the class name, so "WebPolling" selects
    // gs.configurationv2.WebPollingConfigurationV2. The "config" dictionary must be set before
    // Ship, which adds the base's id and folder to it.
    explicit Roots(const std::string &variant = "OOB") : isPolling(Contains(variant, "Polling")) {
        Use("gs.state.StateManager", "gs.state.NullStateManager");
        Use("gs.configurationv2.ConfigurationV2", "gs.configurationv2." + variant + "ConfigurationV2");
        Use("gs.configurationv2.ConfigCache", "gs.configurationv2.FileSystemConfigCache");
        descriptor.Set("config", Dictionary{{"url", backend.Address() + "/1/dev"}});
        Ship(Dictionary{{"game", Game(5)}});
        backend.Steer<LiveConfiguration>()->Change("game", Game(6));
        backend.Steer<LiveConfiguration>()->Change("shop", Tree("{price:3}"));
    }

    // The story is longer than the buffer of a PipelineStream, so that the writer has to wait for the reader.
    static Dictionary Game(int lives) { return {{"lives", lives}, {"story", std::string(20'000, 's')}}; }
    // Registers the base with the backend, too, which needs it to make transforms for a client
    // that has this base. A second call acts as an app update: the descriptor then names the new
    // base, and the old file stays in the folder.
    void Ship(const Dictionary &roots) {
        const ConfigurationTokens::Base base = backend.Steer<ConfigurationTokens>()->AddBase(roots);
        WriteFile(folder / "app" / (base.id + ".zip"), base.archive);
        Set("baseID", base.id);
        Set("baseSubDir", fs::relative(folder / "app", Folders::Content()).string());
    }
    void Set(std::string_view key, const Value &value) { descriptor["config"].AsDictionary().Set(key, value); }
    void Whitelist(const List &changes) {
        // This request is answered before the whitelist is set, so it can't bring the changes
        // itself. They are left for the next poll.
        Service<connection::Connection>().Post("nop", {}, nullptr);
        Wait(0.2);
        backend.Steer<ConfigurationTokens>()->SetWhitelist(backend.Player(), changes);
    }
    // Sets the answer to the next poll, in a form that every variant of the configuration client can read.
    void Offer(const Value &token, const Value &whitelist = {}) {
        // The out-of-band variants read the part under "_", the polling ones the fields at the
        // top.
        const Dictionary outOfBand{{"c2", Dictionary{{"t", token}, {"w", whitelist}}}};
        const Dictionary answer{{"s", true}, {"_", outOfBand}, {"token", token}, {"whitelist", whitelist}};
        backend.AddFault(PollPath(), Fault::Scripted(Answer::OfJson(answer)));
    }
    std::string PollPath() const { return isPolling ? "/tokens" : "/nop"; }

    ConfigurationV2 &Config() { return Service<ConfigurationV2>(); }
    int Lives() { return Convert<int>(Config().GetConfig("game")["lives"]); }
    ConfigResult Poll(double seconds = 0.2) {
        // Shared with the callback, as a result may come after this method has given up waiting
        // and returned.
        const auto results = std::make_shared<std::vector<ConfigResult>>();
        Config().Poll([results](const ConfigResult &result) { results->push_back(result); });
        Wait(seconds);
        // A poll must call back exactly once within the given time. Without a result, the next
        // line throws.
        EXPECT_EQ(results->size(), 1u);
        return results->at(0);
    }
    // The names of all archives. Only these have a "=" in them, the padding of a fingerprint.
    static std::set<std::string> Archives() {
        std::set<std::string> names;
        for (const fs::directory_entry &file : fs::directory_iterator(Folders::PersistentData()))
            if (Contains(file.path().filename().string(), "="))
                names.insert(file.path().filename());
        return names;
    }

    const bool isPolling;
};

struct RootVariants : Roots, testing::WithParamInterface<const char *> {
    RootVariants() : Roots(GetParam()) {}
};
// Runs the TEST_P tests below once per variant and puts the variant in the test's name.
INSTANTIATE_TEST_SUITE_P(, RootVariants, testing::Values("OOB", "Polling", "WebOOB", "WebPolling"),
                         [](const auto &variant) { return variant.param; });

TEST_P(RootVariants, FollowTokensAndWhitelistsAndOutliveTheBackend) {
    backend.Steer<LiveConfiguration>()->SetLabels(List{"groupA"});
    ASSERT_TRUE(Start());
    int announced = 0;
    Config().ConfigChanged.Add([&](const auto &) { ++announced; });
    EXPECT_EQ(Lives(), 5);
    EXPECT_FALSE(Config().GetConfig("shop"));

    EXPECT_EQ(Poll().Result, Code::Changed);
    EXPECT_EQ(Poll().Result, Code::Unchanged);
    // Compares the long story as well, so the whole root has to come through the transform intact.
    EXPECT_EQ(Value(Config().GetConfig("game")), Value(Game(6)));
    EXPECT_EQ(Json::Stringify(Config().GetConfig("shop")), R"({"price":3})");
    EXPECT_THAT(Config().RootNames(), UnorderedElementsAre("game", "shop"));
    // Two roots changed, but they came in one poll and are announced once.
    EXPECT_EQ(announced, 1);

    // The first entry changes one value inside "game" and leaves the story alone. The second
    // replaces all of "shop", so its price is gone.
    Whitelist(Json::Parse(R"([["game.lives", 9], ["shop", {"free": true}]])").AsList());
    EXPECT_EQ(Poll().Result, Code::Changed);
    backend.Stop();
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Value(Config().GetConfig("game")), Value(Game(9)));
    EXPECT_EQ(Json::Stringify(Config().GetConfig("shop")), R"({"free":true})");
    EXPECT_THAT(Config().Labels(), ElementsAre("groupA"));
    // The base, the transforms and the whitelist.
    EXPECT_EQ(Archives().size(), 3u);

    backend.Start();
    ASSERT_TRUE(Restart());
    backend.Steer<ConfigurationTokens>()->SetWhitelist(backend.Player(), nullptr);
    backend.Steer<LiveConfiguration>()->Change("game.lives", 7);
    EXPECT_EQ(Poll().Result, Code::Changed);
    EXPECT_EQ(Lives(), 7);
    // Without a whitelist, its archive goes, and the new transforms replace the old ones instead
    // of being added to them.
    EXPECT_EQ(Archives().size(), 2u);
}

TEST_P(RootVariants, KeepWhatTheyHaveWhenARedeemFails) {
    ASSERT_TRUE(Start());
    Poll();
    Whitelist(Json::Parse(R"([["game.lives", 9]])").AsList());
    // Together with the whitelist, this gives the polls below both kinds of archive to redeem, so
    // either path can be made to fail.
    backend.Steer<LiveConfiguration>()->Change("game.lives", 7);
    const std::set<std::string> before = Archives();
    const RecordedLog log;

    const Fault refusal = Fault::Scripted(Answer::OfJson(Tree("{code:23,message:'gone'}"), 404));
    // The refusal has to stay last, since its details are checked after the loop. There the
    // transforms arrive and the whitelist doesn't, and still nothing may change: both are taken
    // over together or not at all.
    const std::tuple<const char *, Fault, Code> cases[]{{"/xforms/", Fault::Malformed(), Code::RedeemError},
                                                        {"/xforms/", Fault::CutOff(), Code::RedeemNetworkError},
                                                        {"/xforms/", Fault::Silent(), Code::RedeemTimeout},
                                                        {"/wl/", refusal, Code::RedeemHTTPError}};
    ConfigResult result{};
    for (const auto &[path, fault, code] : cases) {
        backend.AddFault(path, fault);
        // Seven seconds are enough for the silent case to reach its timeout.
        EXPECT_EQ((result = Poll(7)).Result, code) << result.Message.value_or("");
        EXPECT_EQ(Lives(), 6);
        EXPECT_EQ(Archives(), before);
    }
    EXPECT_TRUE(result.Error == ConfigError::ROOT_NOT_FOUND && result.HTTPStatus == 404 && result.Message == "gone");

    backend.AddFault("/xforms/", Fault::Slow(TimeSpan::FromSeconds(1)));
    // A poll may be made without a callback. It is still under way after 0.2 seconds, so the next
    // one reports that it is busy, and the wait of that one lets the first finish.
    Config().Poll(nullptr);
    Wait(0.2);
    EXPECT_TRUE(Poll(2).IsBusy());
    // The whitelist's 9 wins over the 7 from the transforms.
    EXPECT_EQ(Lives(), 9);
}

TEST_P(RootVariants, RefuseNamesOfOtherFiles) {
    ASSERT_TRUE(Start());
    // Pairs of token and whitelist, one of which is bad: paths that lead out of the folder, an
    // empty name, and names that belong to other files, such as the base's own archive.
    const std::pair<Value, Value> offers[]{{"/../../token", nullptr},
                                           {"", nullptr},
                                           {nullptr, "../out"},
                                           {nullptr, "store"},
                                           {nullptr, *Archives().begin()}};
    for (const auto &[token, whitelist] : offers) {
        Offer(token, whitelist);
        EXPECT_EQ(Poll().Result, Code::RedeemError);
    }
    EXPECT_THAT(backend.Requests("/xforms/"), testing::IsEmpty());
    EXPECT_EQ(Lives(), 5);
}

TEST_P(RootVariants, SurviveATransformThatDoesNotFit) {
    ASSERT_TRUE(Start());
    // The transform deletes a key that "game" doesn't have. This is only found out after the long text in "game" has
    // been read.
    const Bytes transform = FromHex("4a58464d00010000ff807a");
    const std::string archive = StandIns::MakeArchive({{"game", std::string(ByteView(transform).Text())}});
    backend.AddFault("/xforms/", Fault::Scripted(Answer::OfBytes(archive, "application/zip")));
    // Transforms are applied when a root is read, not when they arrive, so the poll succeeds and
    // the misfit shows in Lives().
    EXPECT_EQ(Poll().Result, Code::Changed);

    RecordedLog log;
    EXPECT_THAT(FailureOf<msgpack::MessagePackException>([&] { Lives(); }), testing::StartsWith("Root game: "));
    // The exception names the root, and the log gives the reason.
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Non-matching DELETE field /z")));
    // The root is no int, so reading it fails at once. The thread that transforms it must end, too.
    EXPECT_THROW(Config().GetConfig<int>("game", nullptr), msgpack::MessagePackException);
}

TEST_P(RootVariants, ChangeOverToTheBaseOfANewApp) {
    ASSERT_TRUE(Start());
    Poll();
    const std::set<std::string> before = Archives();
    Ship(Dictionary{{"game", Game(1)}, {"shop", Tree("{price:1}")}});
    ASSERT_TRUE(Restart());
    // The start alone must not clear away the old archives. They are replaced once a poll has
    // brought transforms for the new base.
    EXPECT_EQ(Archives(), before);
    EXPECT_EQ(Poll().Result, Code::Changed);
    EXPECT_EQ(Lives(), 6);
    EXPECT_THAT(Archives(),
                ElementsAre(Convert<std::string>(descriptor["config"].AsDictionary()["baseID"]), testing::_));
}

TEST_P(RootVariants, BeginAnewWhenAnArchiveIsMissing) {
    ASSERT_TRUE(Start());
    Poll();
    const std::string transforms = *Archives().rbegin();
    // An older version of the client named the file by the token alone. Such a file is still found.
    fs::rename(Folders::PersistentData() / transforms, Folders::PersistentData() / transforms.substr(12));
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Lives(), 6);

    // Removes the file by its full name, so the restart must have renamed it back. If it hadn't,
    // remove would do nothing and lives would still be 6 below.
    fs::remove(Folders::PersistentData() / transforms);
    ASSERT_TRUE(Restart());
    // Back to the base alone, from which the next poll starts over.
    EXPECT_EQ(Lives(), 5);
    EXPECT_EQ(Poll().Result, Code::Changed);
    EXPECT_EQ(Lives(), 6);
}

TEST_P(RootVariants, SayWhyAPollFailed) {
    ASSERT_TRUE(Start());
    const RecordedLog log;
    backend.AddFault(PollPath(), Fault::Status(400));
    const ConfigResult refused = Poll();
    // The polling variants make the request themselves and know its HTTP status. The others ride
    // on a general request and just learn that it failed.
    EXPECT_EQ(refused.Result, isPolling ? Code::GetTokenHTTPError : Code::GetTokenError);
    EXPECT_EQ(refused.Error, isPolling ? ConfigError::HTTP_ERROR : ConfigError::ERROR);
    backend.AddFault(PollPath(), Fault::Silent());
    EXPECT_EQ(Poll(7).Result, Code::GetTokenTimeout);
}

struct OutOfBandRoots : Roots {};

TEST_F(OutOfBandRoots, RideOnOtherRequests) {
    ASSERT_TRUE(Start());
    for (int round = 0; round < 2; ++round) {
        Service<connection::Connection>().Post("nop", {}, nullptr);
        Wait(0.2);
    }
    EXPECT_EQ(Lives(), 6);
    // What the client put into the "_" part of the request with this index.
    const auto said = [&](size_t index) { return backend.Bodies("/nop").at(index)["_"].AsDictionary()["c2"]; };
    EXPECT_EQ(said(0), Value(Tree("{cmd:'bsp'}")));
    // The second request names what is now in use: the token, which is the archive's name without
    // the base's 12 characters, and the zero name as there is no whitelist.
    EXPECT_EQ(said(1), Value(Dictionary{{"at", Archives().rbegin()->substr(12)}, {"aw", ZERO_FPNAME}}));

    backend.AddFault("/nop", Fault::Scripted(Answer::OfJson(Tree("{s:true,_:{c2:{e:{c:503,m:'down'}}}}"))));
    const ConfigResult result = Poll();
    EXPECT_TRUE(result.Result == Code::ConfigServerError && result.HTTPStatus == 503 && result.Message == "down");
}

TEST_F(OutOfBandRoots, CanBeOverriddenOnceTheServerAllowsIt) {
    backend.Steer<LiveConfiguration>()->Change("__gs", Tree("{config:{allowOverride:true}}"));
    ASSERT_TRUE(Start());
    // The permission is itself configuration from the backend, so it isn't there before the first
    // poll.
    EXPECT_THROW(Config().SetConfig("game", Game(1)), APIError);
    Poll();
    Config().SetConfig("game", Game(1));
    EXPECT_EQ(Lives(), 1);
    EXPECT_THROW(Config().SetConfig("../game", Game(1)), APIError);

    using Prices = std::map<std::string, int>;
    EXPECT_EQ(Config().GetConfig<Prices>("shop", nullptr), (Prices{{"price", 3}}));
    // An override replaces the whole root: the price from the backend isn't merged in.
    Config().SetConfig("shop", Prices{{"sale", 1}}, nullptr);
    EXPECT_EQ(Json::Stringify(Config().GetConfig("shop")), R"({"sale":1})");
    // Null removes the override, and the backend's value shows again.
    Config().SetConfig("game", nullptr);
    EXPECT_EQ(Lives(), 6);
}

TEST_F(OutOfBandRoots, AreBusyOnlyWhileTheirTargetIsOpen) {
    ASSERT_TRUE(Start());
    // Occupies the name that the transforms for the offered token would get: the base's name
    // followed by "token".
    FileStream held(Folders::PersistentData() / (*Archives().begin() + "token"), FileMode::Write);
    Offer("token");
    EXPECT_TRUE(Poll().IsBusy());
    // Being busy must not end in deleting the file that is held.
    EXPECT_TRUE(fs::exists(held.Path()));
    // The offer held for one answer. This poll gets the backend's own token, and so a different
    // file, although the first is still open.
    EXPECT_FALSE(Poll().IsBusy());
}

TEST_F(OutOfBandRoots, AskAgainAtTheNextStartWhenTheFirstRequestWasLost) {
    ASSERT_TRUE(Start());
    const RecordedLog log;
    backend.AddFault("/nop", Fault::Status(400));
    // The start after this must ask from the beginning and not assume that the lost request had
    // been answered.
    EXPECT_TRUE(Poll().IsError());
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Poll().Result, Code::Changed);
}

TEST_F(OutOfBandRoots, FailTheStartWithoutTheirBase) {
    fs::remove_all(folder / "app");
    EXPECT_FALSE(Start());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Error caching embedded base config")));
    // A failed start leaves no partial archive that a later one could take for the base.
    EXPECT_THAT(Archives(), testing::IsEmpty());
}

struct PolledWebRoots : Roots {
    PolledWebRoots() : Roots("WebPolling") {
        // Replaces the file cache chosen by the base class, so nothing is kept over a restart.
        Use("gs.configurationv2.ConfigCache", "gs.configurationv2.MemoryConfigCache");
    }
};

TEST_F(PolledWebRoots, TellTheServerWhatHasChanged) {
    ASSERT_TRUE(Start());
    Poll();
    Poll();
    // The second poll is the comparison: it has a token and a push id but no "changed", which
    // appears once an identifier differs from what was sent.
    Service<services::ClientInformation>().SetIdentifier("team", "otters");
    Poll();
    const std::vector<Dictionary> polls = backend.Bodies("/tokens");
    EXPECT_TRUE(polls.at(0)["token"].IsNull() && polls[0]["pushID"] == Value(ZERO_FPNAME));
    EXPECT_TRUE(polls.at(1)["token"].IsText() && polls[1]["pushID"] != Value(ZERO_FPNAME) && !polls[1].Has("changed"));
    EXPECT_TRUE(polls.at(2).Has("changed") && polls[2]["client"].AsDictionary().Has("team"));
}

TEST_F(PolledWebRoots, TakeTheCurrentBaseForOneThatIsUnknown) {
    // No base with this name was registered with the backend. That is logged as an error, but the
    // start goes on with the current base.
    Set("baseID", FingerprintName(1));
    ASSERT_TRUE(Start());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Error caching embedded base: 404: EMBEDDED_NOT_FOUND")));
    EXPECT_EQ(Lives(), 5);
    EXPECT_EQ(Poll().Result, Code::Changed);
    EXPECT_EQ(Lives(), 6);

    // The cache is only in memory, so the next start fetches the configuration again, this time with an invalid
    // fingerprint.
    Answer escaping = Answer::OfBytes(StandIns::MakeArchive({{"game", "\x80"}}), "application/zip");
    escaping.headers["X-GS-Fingerprint"] = "../outside";
    backend.AddFault("/current", Fault::Scripted(escaping));
    EXPECT_FALSE(Restart());
    // An invalid fingerprint is treated like a missing one, as it would otherwise become the name
    // of an archive.
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("No X-GS-Fingerprint header found")));
}

TEST(ConfigToken, IsTwoFingerprintsAndASetOfBits) {
    Token token{1, -2, std::vector<bool>(9)};
    token.BitSet[8] = true;
    // The fingerprints take eight bytes each, lowest byte first, so 1 begins with 01 and -2 with
    // fe. Nine bits need two bytes, and bit 8 is the lowest bit of the second, which gives 0001.
    EXPECT_EQ(ToHex(FromBase64Url(token.Encode())), "0100000000000000feffffffffffffff0001");
    // Decoding yields whole bytes, so 9 bits would come back as 16 and not compare equal.
    token.BitSet.resize(16);
    EXPECT_EQ(Token::Decode(token.Encode()), token);
    // Two fingerprints without bits are 16 bytes, or 24 characters of padded Base64.
    EXPECT_EQ(Token().Encode().size(), 24u);

    RecordedLog log;
    // Twelve characters hold eight bytes, too few for two fingerprints. Decode logs this and
    // returns an empty token instead of throwing.
    EXPECT_EQ(Token::Decode("AQAAAAAAAAA="), Token());
    EXPECT_THAT(log.Take(), ElementsAre("Error decoding AQAAAAAAAAA="));
}

}
}
