#include "StandIns/Backend/BackendFixture.h"

#include "Hostside/Web/SharedSecret.h"
#include "StandIns/Backend/Protocol/ClientFacts.h"
#include "StandIns/Backend/Protocol/ClientLogs.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/ServerEvents.h"

namespace StandIns {

TEST_F(BackendTest, TheLastClientIdNamesThePlayerElseTheDevice) {
    const auto playerFor = [&](const WebHeaders &headers) {
        Answer answer = Fetch("POST", "/gs/tarrowby/nop", "{}", headers);
        return answer.status == 200 ? answer.headers["x-gs-clientid"] : ToText(answer.status);
    };
    const std::string first = playerFor({{"X-GS-DeviceId", "a"}});
    const std::string second = playerFor({{"X-GS-DeviceId", "b"}});
    EXPECT_EQ(FromHex(first).size(), 16u);
    EXPECT_NE(first, second);
    EXPECT_EQ(playerFor({{"X-GS-DeviceId", "a"}, {"X-GS-Last-ClientId", "gone"}}), first);
    EXPECT_EQ(playerFor({{"X-GS-DeviceId", "a"}, {"X-GS-Last-ClientId", second}}), second);
    EXPECT_EQ(playerFor({{"X-GS-ClientId", first}}), first);
    EXPECT_EQ(playerFor({{"X-GS-ClientId", "gone"}, {"X-GS-DeviceId", "a"}}), "403");
    EXPECT_EQ(playerFor({}), "403");
}

TEST_F(BackendTest, ASignatureMustFitTheBodyThePathAndThePlayer) {
    Ask("nop");
    const std::string other = backend.Player();
    const auto statusFor = [&](const std::string &credential, const std::string &body, const std::string &name) {
        const std::string url = backend.Address() + "/gs/tarrowby/" + name;
        const std::string signature = ToBase64(
            HmacSha256(body + "1704067200" + url + "POSTapplication/jsonidentity", credential + "|tarrowby|1.2"));
        return Fetch("POST", "/gs/tarrowby/nop", "{}",
                     {{"X-GS-DeviceId", "tablet"},
                      {"Content-Type", "application/json"},
                      {"Content-Encoding", "identity"},
                      {"Authorization",
                       "GS-HMAC-SHA256 Credential=\"" + credential + "\",Signature=\"" + signature + '"'},
                      {"X-GS-Date", "1704067200"},
                      {"X-GS-Url", url},
                      {"X-GS-GameVersion", "1.2"}})
            .status;
    };
    EXPECT_EQ(statusFor("tablet", "{ }", "nop"), 403);
    EXPECT_EQ(statusFor("tablet", "{}", "dsu"), 403);
    EXPECT_EQ(statusFor(other, "{}", "nop"), 403);
    EXPECT_EQ(backend.Player(), other);
    EXPECT_EQ(statusFor("tablet", "{}", "nop"), 200);
}

TEST_F(BackendTest, OnlyWhoSharesTheSecretSpeaksForAPlayerWhoHasProvenIt) {
    const auto status = [&](const std::string &secret) {
        const std::string proof = ToBase64(HmacSha256("/gs/tarrowby/nop\n{}", secret));
        return Fetch("POST", "/gs/tarrowby/nop", "{}", {{"X-GS-DeviceId", device}, {"X-GS-Proof", proof}}).status;
    };
    EXPECT_EQ(Ask("nop"), "{'s':true}");
    EXPECT_EQ(status(SharedSecret::Current()), 200);
    EXPECT_EQ(Ask("nop"), "403");
    EXPECT_EQ(status("guessed"), 403);
    EXPECT_EQ(status(SharedSecret::Current()), 200);
}

TEST_F(BackendTest, DescriptionsAreKeptAndFactsSentWhenForcedOrOutOfDate) {
    EXPECT_EQ(Exchange("h", "{'locale':{'country':'NZ'}}"), "{}");
    EXPECT_EQ(Exchange("h"), "none");
    const std::string player = backend.Player();
    EXPECT_EQ(Text(backend.Steer<ClientFacts>()->Description(player)), "{'locale':{'country':'NZ'}}");

    const Dictionary facts = Tree(Exchange("i", "{'force':true}")).AsDictionary();
    EXPECT_EQ(Text(facts["d"]), "{'clientId':'" + player + "','cohort':{},'installTs':1704067200016}");
    const std::string acknowledgement = "{'a':" + Text(facts["v"]) + "}";
    EXPECT_EQ(Exchange("i", acknowledgement), "none");
    backend.Steer<ClientFacts>()->SetCohort(player, {{"group", "b"}});
    EXPECT_THAT(Exchange("i", acknowledgement), testing::HasSubstr("'cohort':{'group':'b'}"));
}

TEST_F(BackendTest, EventsAreRepeatedUntilAcknowledged) {
    Ask("nop");
    backend.Steer<ServerEvents>()->Queue(backend.Player(), "gift", {{"coins", 5}});
    backend.Steer<ServerEvents>()->Queue("somebody else", "gift");
    backend.Steer<ServerEvents>()->Queue(backend.Player(), "news");
    EXPECT_EQ(Exchange("e"), "{'q':[{'t':'gift','d':{'coins':5},'s':1},{'t':'news','d':{},'s':3}]}");
    EXPECT_EQ(Exchange("e", "{'a':1}"), "{'q':[{'t':'news','d':{},'s':3}]}");
    EXPECT_EQ(Exchange("e", "{'a':3}"), "none");
    EXPECT_EQ(backend.Steer<ServerEvents>()->Waiting("somebody else").Count(), 1u);
}

TEST_F(BackendTest, LogsAreStoredOnceAndAGapIsAskedForOnce) {
    const std::pair<const char *, const char *> exchanges[] = {
        {"{'s':0,'e':[{'f':0}]}", "{'s':1}"},         {"{'s':2,'e':[{'f':2}]}", "{'s':1}"},
        {"{'s':1,'e':[{'f':1},{'f':2}]}", "{'s':3}"}, {"{'s':7,'e':[{'f':7}]}", "{'s':3}"},
        {"{'s':7,'e':[{'f':7}]}", "{'s':8}"},         {"{'s':9,'e':[{'f':9}],'l':1}", "{'s':10}"},
    };
    for (const auto &[sent, answer] : exchanges)
        EXPECT_EQ(Exchange("l", sent), answer) << sent;
    EXPECT_EQ(Text(backend.Steer<ClientLogs>()->Entries(backend.Player())),
              "[{'f':0},{'f':1},{'f':2},{'f':7},{'f':9}]");

    EXPECT_EQ(Fetch("POST", "/logs/submit", "{'context':{}}").status, 400);
    EXPECT_EQ(Fetch("POST", "/logs/submit", "{'context':{},'logs':[1]}").status, 200);
    EXPECT_EQ(Text(backend.Steer<ClientLogs>()->Batches()), "[{'context':{},'logs':[1]}]");
}

TEST_F(BackendTest, ConfigurationRidesDownUntilItIsAcknowledged) {
    const auto version = [&] { return ToText(backend.Steer<LiveConfiguration>()->Version()); };
    const std::string first = version();
    const std::string whole = "{'v':" + first + ",'c':{'game':{'lives':5,'moves':20,'name':'Tarrowby'}},'l':[]}";
    EXPECT_EQ(Exchange("c", "{'cmd':'bsp'}"), whole);
    EXPECT_EQ(Exchange("c"), whole);
    EXPECT_EQ(Exchange("c", "{'cmd':'ign'}"), "none");
    for (const char *asksForAll : {"{'cmd':'sfc'}", "{'a':17}"}) {
        EXPECT_EQ(Exchange("c", "{'a':" + first + "}"), "none");
        EXPECT_EQ(Exchange("c", asksForAll), whole);
    }
    Exchange("c", "{'a':" + first + "}");
    EXPECT_EQ(Exchange("c"), "none");

    backend.Steer<LiveConfiguration>()->Change("game.lives", 6);
    backend.Steer<LiveConfiguration>()->SetLabels({"generous"});
    const std::string delta = "{'b':" + first + ",'v':" + version() + ",'d':[['game.lives',6]],'l':['generous']}";
    EXPECT_EQ(Exchange("c"), delta);
    EXPECT_EQ(Exchange("c", "{'a':" + first + "}"), delta);
    EXPECT_EQ(Exchange("c", "{'a':" + version() + "}"), "none");

    // A delta can't replace a number by the text of the same digits, so the whole configuration is sent.
    backend.Steer<LiveConfiguration>()->Change("game.lives", "6");
    EXPECT_THAT(Exchange("c"), testing::HasSubstr("'c':{'game':{'lives':'6',"));
    EXPECT_THAT(Ask("sbs", "{'c':{}}"), testing::StartsWith("{'s':true,'c':{'v':" + version() + ",'d':{'game':"));
}

TEST_F(BackendTest, ResultsOfOperationsAreWrappedTwiceAndRefusalsChangeNothing) {
    EXPECT_EQ(Ask("aOp", "{'n':'quests.userState','p':{'gid':'other'}}"),
              "{'s':true,'r':{'r':{'userState':{'level':7}}}}");
    backend.Steer<Gateway>()->OnOperation("gift", [&](const Call &call) -> Dictionary {
        backend.Steer<ServerEvents>()->Queue(call.player, "gift");
        throw OperationRefusal(7, "Too late");
    });
    EXPECT_EQ(Ask("aOp", "{'n':'gift'}"), "{'s':true,'r':{'r':{'error':7,'message':'Too late'}}}");
    EXPECT_EQ(Exchange("e"), "none");
}

}
