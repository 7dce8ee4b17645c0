/*
 * Checks how the backend keeps game states in step with the devices that change them: when an
 * answer gets lost, when several devices share a state and when a newer session takes over. Each
 * test plays a conversation in order. The backend keeps its data between requests, so a line
 * builds on the versions and trees that the lines before it have left, and moving or removing one
 * changes the answers that are right later on. The device field decides who asks, and tests switch
 * it between conversations. Through Steer they also read or change the stored trees directly.
 */
#include "StandIns/Backend/BackendFixture.h"

#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/RemoteStores.h"

namespace StandIns {

class BackendStateTest : public BackendTest {
protected:
    struct Line {
        const char *name;
        std::string body;
        std::string answer;
    };
    // A wrong answer doesn't stop the conversation, as EXPECT goes on. Later lines depend on
    // earlier ones, so the first failure reported is the one to look into.
    void Converse(std::initializer_list<Line> lines) {
        for (const Line &line : lines)
            EXPECT_EQ(Ask(line.name, line.body), line.answer) << device << " " << line.name << " " << line.body;
    }
    // Reads the tree of the player who came last. After a switch of device, this shows the new
    // device's tree only once that device has made a request.
    std::string Held() { return Text(backend.Steer<PlayerStates>()->Tree(backend.Player())); }
    // Opens a session with an "sbs" request and returns the "a" of its answer as JSON text, which
    // the tests put into later requests without adding quotes. Opening another session for the
    // same state shuts out the agent of the earlier one.
    std::string AgentOf(const char *key, const std::string &part) {
        const Dictionary answer = Tree(Ask("sbs", "{'" + std::string(key) + "':" + part + "}")).AsDictionary();
        return Text(answer[key].AsDictionary()["a"]);
    }
};

TEST_F(BackendStateTest, DeltasNeedTheCurrentVersionAndWholeTreesDont) {
    // A delta counts only on top of the current version, and the version rises only if the tree
    // changes: setting inv.x to 5 gives version 2, and setting it to 5 again stays at 2. A delta
    // is taken as a whole or not at all, so inv.y is still 2 after the one that also names
    // list[9000]. A whole tree needs no current version: sent with version 1, it replaces
    // everything and gives version 3.
    Converse({
        {"srcv", "{}", "{'s':true}"},
        {"dsu", "{'v':'0','u':[['x',1]]}", "{'s':true}"},
        {"dsu", "{'u':{'inv':{'x':1,'y':2}}}", "{'s':true,'v':'1'}"},
        {"dsu", "{'v':'1'}", "{'s':true,'v':'1'}"},
        {"dsu", "{'v':'1','u':null}", "{'s':true,'v':'1'}"},
        {"dsu", "{'v':'1','u':[['inv.x',5]]}", "{'s':true,'v':'2'}"},
        {"dsu", "{'v':'2','u':[['inv.x',5]]}", "{'s':true,'v':'2'}"},
        {"dsu", "{'v':'1','u':[['inv.y',9]]}", "{'s':true}"},
        // This delta has the current version, but doesn't fit the tree. An answer without "v" asks the device for its
        // whole tree.
        {"dsu", "{'v':'2','u':[['inv.y',9],['list[9000]',1]]}", "{'s':true}"},
        {"srcv", "{}", "{'s':true,'u':{'inv':{'x':5,'y':2}}}"},
        {"dsu", "{'v':'1','u':{'a':1}}", "{'s':true,'v':'3'}"},
    });
    EXPECT_EQ(Held(), "{'a':1}");
}

TEST_F(BackendStateTest, ItsOwnChangesSurviveALostAnswer) {
    Ask("dsu", "{'u':{'coins':1,'level':1}}");
    // A change made on the backend's side leaves the device's version valid. It travels to the
    // device in the "u" of the next answer.
    backend.Steer<PlayerStates>()->Change(backend.Player(), "coins", 50);
    EXPECT_EQ(Held(), "{'coins':50,'level':1}");
    // The second line repeats version 1, so the device can't have seen the answer with version 2.
    // The backend therefore keeps its change of coins, puts it over the whole tree sent next and
    // reports it again. Only when the device names version 3 has it heard of the 50, and then its
    // own 40 wins.
    Converse({
        {"dsu", "{'v':'1','u':[['level',2]]}", "{'s':true,'v':'2','u':[['coins',50]]}"},
        {"dsu", "{'v':'1','u':[['level',2]]}", "{'s':true}"},
        {"dsu", "{'v':'1','u':{'coins':1,'level':2}}", "{'s':true,'v':'3','u':[['coins',50]]}"},
        {"dsu", "{'v':'3','u':[['coins',40]]}", "{'s':true,'v':'4'}"},
    });
    EXPECT_EQ(Held(), "{'coins':40,'level':2}");
}

TEST_F(BackendStateTest, ASocialIdAdoptsTheFirstDevicesTreeAndHandsItToOthers) {
    // The versions of a social state end in its id. The tree of the first device goes on counting
    // from its own version, so 1 becomes 2:fb1.
    Converse({
        {"dsu", "{'u':{'level':8}}", "{'s':true,'v':'1'}"},
        {"dsu", "{'s':'fb1','v':'1','u':[['level',9]]}", "{'s':true,'v':'2:fb1','sc':true}"},
        // The device sends the same change again, as if the answer had been lost.
        {"dsu", "{'s':'fb1','v':'1','u':[['level',9]]}", "{'s':true,'sc':true}"},
        {"dsu", "{'s':'fb1','v':'2:fb1'}", "{'s':true,'v':'2:fb1','sc':true}"},
    });
    device = "tablet";
    const std::string handedOver = "{'s':true,'v':'2:fb1','u':{'level':9},'sc':true}";
    // A device that joins without a version loses its own level 1 to the stored level 9, however
    // often it asks and by either kind of request. Without the social id, version 3:fb1 means
    // nothing. The tablet then starts a state of its own at version 1, and its level 11 leaves the
    // shared level 10 alone.
    Converse({
        {"dsu", "{'s':'fb1','u':{'level':1}}", handedOver},
        {"dsu", "{'s':'fb1','u':{'level':1}}", handedOver},
        {"sbs", "{'sm':{'s':'fb1'}}", "{'s':true,'sm':" + handedOver + "}"},
        {"dsu", "{'s':'fb1','v':'2:fb1','u':[['level',10]]}", "{'s':true,'v':'3:fb1','sc':true}"},
        {"dsu", "{'v':'3:fb1'}", "{'s':true}"},
        {"dsu", "{'v':'3:fb1','u':{'level':11}}", "{'s':true,'v':'1'}"},
        {"aOp", "{'n':'mvcc.get','p':{'socialId':'fb1'}}", "{'s':true,'r':{'r':{'state':{'level':10}}}}"},
    });
}

TEST_F(BackendStateTest, WhoHasMissedTheChangeOfAnotherDeviceGetsTheStateAndHearsWhetherHisOwnHasArrived) {
    Converse({
        {"dsu", "{'s':'fb1','u':{'level':8}}", "{'s':true,'v':'1:fb1','sc':true}"},
        {"dsu", "{'s':'fb1','v':'1:fb1','u':[['coins',1]]}", "{'s':true,'v':'2:fb1','sc':true}"},
    });
    device = "tablet";
    const std::string afterThePhone = "{'s':true,'v':'2:fb1','u':{'level':8,'coins':1},'sc':true}";
    // Unlike the state of a single player, a shared state isn't replaced by a whole tree that
    // comes with an old version. Both attempts from version 1 are dropped, and the tablet has to
    // repeat its change on top of version 2.
    Converse({
        {"dsu", "{'s':'fb1','v':'1:fb1','u':[['coins',9]]}", afterThePhone},
        {"dsu", "{'s':'fb1','v':'1:fb1','u':{'coins':9,'level':9}}", afterThePhone},
        {"dsu", "{'s':'fb1','v':'2:fb1','u':[['coins',10]]}", "{'s':true,'v':'3:fb1','sc':true}"},
    });
    device = "phone";
    // The closing brace is left out, so that each line can end the answer with or without "t".
    const std::string afterTheTablet = "{'s':true,'v':'3:fb1','u':{'level':8,'coins':10},'sc':true";
    Converse({
        // The phone sends this change again, as the answer to it was lost. The tablet has changed the state since.
        {"dsu", "{'s':'fb1','v':'1:fb1','u':[['coins',1]]}", afterTheTablet + ",'t':true}"},
        // In an answer, "t" says that the update had arrived before. These two updates hadn't, so "t" is missing.
        {"dsu", "{'s':'fb1','v':'1:fb1','u':{'level':8,'coins':7}}", afterTheTablet + "}"},
        {"dsu", "{'s':'fb1','v':'2:fb1','u':[['coins',5]]}", afterTheTablet + "}"},
    });
    // Another device was set up as a copy of the tablet, so it has the same name. It continues from the version that
    // was copied, and gets the current state.
    device = "tablet";
    // The tablet's own update from version 2 set coins to 10, and this one sets them to 11. The
    // device's name and the version are the same, so only the content shows that this update is
    // new.
    Converse({{"dsu", "{'s':'fb1','v':'2:fb1','u':[['coins',11]]}", afterTheTablet + "}"}});
}

TEST_F(BackendStateTest, SocialStatesAreTakenDisconnectedAndMigrated) {
    const auto run = [&](const std::string &name, const std::string &parameters) {
        return Ask("aOp", "{'n':'mvcc." + name + "','p':" + parameters + "}");
    };
    const auto migrate = [&](const char *body) {
        return Text(Json::Parse(Fetch("POST", "/gs/tarrowby/migration/social", body).body));
    };
    using testing::HasSubstr;
    Ask("dsu", "{'s':'fb1','u':{'level':9}}");
    // Taken while the phone is still the newest player. After the switch to the tablet, Player()
    // would name the tablet's player instead.
    const std::string owner = "{'clientId':'" + backend.Player() + "'}";

    device = "tablet";
    Ask("dsu", "{'u':{'level':1,'a.b':2}}");
    EXPECT_THAT(run("get.fb.social.id", owner), HasSubstr("{'socialId':'fb1'}"));
    EXPECT_THAT(run("get", "{'socialId':'fb2'}"), HasSubstr("'error':404"));
    // The phone holds fb1 at this point, so the tablet may look it up but not disconnect it.
    EXPECT_THAT(run("disconnect", "{'socialId':'fb1'}"), HasSubstr("'error':403"));
    // Taking fb1 replaces the tablet's whole tree, including the key with a dot in it, which could
    // be mistaken for the path from "a" to "b".
    run("set", "{'socialId':'fb1'}");
    EXPECT_THAT(Ask("dsu", "{'v':'1'}"), HasSubstr("['level',9]"));
    EXPECT_EQ(Held(), "{'level':9}");

    device = "phone";
    run("disconnect", "{'socialId':'fb1'}");
    EXPECT_THAT(run("get.fb.social.id", owner), HasSubstr("'error':404"));
    // Disconnecting ends the link to fb1, but the phone keeps the tree it had.
    EXPECT_EQ(Ask("srcv"), "{'s':true,'u':{'level':9}}");

    backend.Steer<PlayerStates>()->StoreSocial("fb2", {{"level", 2}});
    backend.Steer<PlayerStates>()->StoreSocial("fb3", {{"level", 3}});
    EXPECT_THAT(migrate("{'socialIdFrom':'fb1','playerIdTo':'pid1'}"), HasSubstr("'migrationResult':false"));
    // The first move to pid1 succeeds. The next one, from fb3, is turned down because pid1 has a
    // state by then, and the level 2 read at the end shows that nothing was overwritten.
    EXPECT_THAT(migrate("{'socialIdFrom':'fb2','playerIdTo':'pid1'}"),
                HasSubstr("{'s':true,'r':{'migrationResult':true"));
    EXPECT_THAT(migrate("{'socialIdFrom':'fb3','playerIdTo':'pid1'}"), HasSubstr("'migrationResult':false"));
    EXPECT_THAT(migrate("{}"), HasSubstr("{'e':{'s':false,'m':"));
    EXPECT_THAT(run("get", "{'socialId':'pid1'}"), HasSubstr("{'level':2}"));
}

TEST_F(BackendStateTest, OnlyTheNewestWebPageUpdatesTheState) {
    const std::string first = AgentOf("s", "{'V':1,'s':'fb1','0':{'level':1}}");
    Converse(
        {{"wsu", "{'a':" + first + ",'s':'fb1','v':'1:fb1','u':[['level',2]]}", "{'s':true,'v':'2:fb1','sc':true}"}});
    // Opening a second page hands it the stored level 2 and makes the first page's agent stale.
    // The first page is then refused with 900 although it names the current version.
    EXPECT_THAT(Ask("sbs", "{'s':{'V':1,'s':'fb1','0':{}}}"), testing::HasSubstr("'v':'2:fb1','u':{'level':2}"));
    EXPECT_THAT(Ask("wsu", "{'a':" + first + ",'s':'fb1','v':'2:fb1'}"), testing::HasSubstr("'e':900"));
}

TEST_F(BackendStateTest, TheFirstProtocolCountsOperations) {
    const std::string connected = "['social',{'connected':true,'network':'facebook','networkId':'7'}]";
    // The next version is "v" plus "sn", or plus one for a known action without "sn". Versions 2
    // and 1 operation give 3, but the client then starts from 2 again, so the n of 3 is undone and
    // the tree holds n 2 and m 4 at version 4. A delta that doesn't fit, or comes from an unknown
    // version, is answered with "get", after which a whole tree may start from any version, here
    // 10. The unknown action "xyz" isn't counted, so the version stays 14.
    Converse({
        {"sbs", "{'s':{'0':{'u':{}}}}", "{'s':{'v':0,'d':{'u':{}}}}"},
        {"stu", "{'v':0,'s':{'u':{'n':0}},'sd':[['u.n',2]],'sn':2}", "{'s':true}"},
        {"stu", "{'v':2,'sd':[['u.n',3]],'sn':1}", "{'s':true}"},
        // The client starts from version 2 again, as if the last answer had been lost.
        {"stu", "{'v':2,'sd':[['u.m',4]],'sn':2}", "{'s':true}"},
        {"srcv", "{}", "{'s':true,'u':{'n':2,'m':4}}"},
        {"stu", "{'v':4,'sd':[['u.list[9000]',1]],'sn':1}", "{'s':true,'cmd':'get'}"},
        {"stu", "{'v':9,'sd':[],'sn':1}", "{'s':true,'cmd':'get'}"},
        {"stu", "{'v':10,'s':{'u':{'n':11}},'sn':1}", "{'s':true}"},
        {"stu", "{'v':11,'an':'_sc','ap':{'n':'facebook','i':'7'}}", "{'s':true,'ad':[" + connected + "]}"},
        {"stu", "{'v':12,'an':'_ss'}", "{'s':true,'ad':[]}"},
        {"stu", "{'v':13,'an':'_sd'}", "{'s':true,'ad':[['social',{'connected':false}]]}"},
        {"stu", "{'v':14,'an':'xyz'}", "{'s':true}"},
        {"sbs", "{'s':{'0':{}}}", "{'s':{'v':14,'d':{'u':{'n':11},'social':{'connected':false}}}}"},
    });
    device = "tablet";
    // Connecting to a known network id hands over the state stored for it, here n 11. With "r" the
    // connection is still confirmed, but no state is handed over.
    Converse({
        {"stu", "{'v':0,'s':{'u':{}},'an':'_sc','ap':{'n':'facebook','i':'7'}}",
         "{'s':true,'ad':[" + connected + ",['u',{'n':11}]]}"},
        {"stu", "{'v':0,'s':{'u':{}},'an':'_sc','ap':{'n':'facebook','i':'7','r':true}}",
         "{'s':true,'ad':[" + connected + "]}"},
    });
}

TEST_F(BackendStateTest, ARemoteStoreIsKeptForItsAgent) {
    // The object stays open, so that each request can add its version and data.
    const std::string head = "{'k':'fb1','a':" + AgentOf("p", "{'k':'fb1','V':1}");
    Converse({
        {"rsc", head + ",'v':'1','d':[['a',1]]}", "{'v':'2'}"},
        {"rsc", head + ",'v':'2'}", "{'v':'2'}"},
        {"rsc", head + ",'v':'2','d':[]}", "{'v':'2'}"},
        {"rsc", head + ",'v':'1','d':[['b',1]]}", "{}"},
        {"rsc", head + ",'v':'2','d':[['list[9000]',1]]}", "{}"},
        {"rsc", head + ",'v':'1','d':{'b':2}}", "{'v':'3'}"},
    });
    EXPECT_THAT(Ask("sbs", "{'p':{'k':'fb1','V':1}}"), testing::HasSubstr("'v':'3','p':60000,'d':{'b':2}"));
    // The "sbs" request just above gave the store to a new agent. The old one gets a 409 even with
    // the current version and a whole tree, and the stored tree stays as it was.
    EXPECT_EQ(Ask("rsc", head + ",'v':'3','d':{}}"), "409");
    EXPECT_EQ(Text(backend.Steer<RemoteStores>()->Tree("fb1")), "{'b':2}");
}

}
