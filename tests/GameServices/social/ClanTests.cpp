/*
 * Checks the clan client against answers that the test writes itself. The fixture swaps in
 * AsyncOpClanManager, and Enter has the user synced and answers with a clan at version 4.
 * Operations wait in a queue and Answer takes the oldest, so one left over would get the answer
 * meant for the next. The tests cover refusals, the order of deltas and the end of repeated
 * attempts.
 */
#include "GameServices/social/ScriptedOperations.h"

#include "GameServices/clan/AsyncOpClan.h"

namespace gs::clan {
namespace {

class ClanTest : public ScriptedOperationsTest {
protected:
    ClanTest() {
        Use("gs.clan.ClanManager", "gs.clan.AsyncOpClanManager");
        Start();
        // The manager syncs by itself once it is made.
        Manager();
        Wait(2);
    }
    ClanManager &Manager() { return Service<ClanManager>(); }
    // Makes the user "me" a member of a new clan.
    std::shared_ptr<AsyncOpClan> Enter(const std::string &data) {
        Manager().syncUser();
        // The id counts up with each call, so the first clan of a test is c1, the next c2, and a
        // case can't meet the clan of the case before.
        Answer("{r: {userId: 'me', clanId: 'c" + ToText(++clans) + "', clan: {v: 4, d: " + data + "}}}");
        return std::dynamic_pointer_cast<AsyncOpClan>(Manager().currentClan());
    }

    int clans = 0;
};

TEST_F(ClanTest, WhatTheUserMayNotDoIsNotSent) {
    const auto leave = [this](Clan &clan) { clan.leave(success, failure); };
    const auto join = [this](Clan &clan) { clan.join(Dictionary(), success, failure); };
    const auto promote = [this](Rank rank) {
        return [=, this](Clan &clan) { clan.promote("bo", rank, success, failure); };
    };
    const auto stepDown = [this](Clan &clan) { clan.demote("me", Rank::Member, success, failure); };
    const auto ban = [this](Clan &clan) { clan.ban("bo", 60, Dictionary(), success, failure); };
    const std::string sent = "";
    // Neighbouring rows differ in one fact. Rank 0 may leave alone but not while bo stays, and may
    // step down beside another rank 0. A ban that ends at 1 has run out, one that ends at
    // 9000000000000 has not.
    const struct {
        std::string data;
        std::function<void(Clan &)> act;
        std::string refusal;
    } cases[] = {
        {"{players: {me: {rank: 0}}}", leave, sent},
        {"{players: {me: {rank: 0}, bo: {}}}", leave, NotAllowedError().what()},
        {"{joinPermission: 2}", join, NotInvitedError().what()},
        {"{joinPermission: 1, pending: {me: {requestedAt: 1}}}", join, AlreadyRequestedError().what()},
        {"{joinPermission: 1, pending: {me: {requestedAt: 1, invitedAt: 2}}}", join, sent},
        {"{players: {me: {rank: 2}, bo: {rank: 3}}}", promote(Rank::Admin), sent},
        {"{players: {me: {rank: 2}, bo: {rank: 3}}}", promote(Rank::Master), NotAuthorizedError().what()},
        {"{players: {me: {rank: 2}, bo: {rank: 3}}}", promote(Rank::Recruit), NotAllowedError().what()},
        {"{players: {me: {rank: 0}, bo: {rank: 1}}}", stepDown, NotAllowedError().what()},
        {"{players: {me: {rank: 0}, bo: {rank: 0}}}", stepDown, sent},
        {"{players: {me: {rank: 1}}, banned: {bo: {bannedTo: 9000000000000}}}", ban, AlreadyBannedError().what()},
        {"{players: {me: {rank: 1}}, banned: {bo: {bannedTo: 1}}}", ban, sent},
    };
    for (const auto &[data, act, refusal] : cases) {
        act(*Enter(data));
        EXPECT_EQ(Heard(), refusal) << data;
        // Emptying the queue keeps the next Enter from answering this case's operation instead of
        // its own sync.
        EXPECT_EQ(std::exchange(Asked(), {}).size(), refusal == sent ? 1u : 0u) << data;
    }
}

TEST_F(ClanTest, DeltasApplyInTheirOrderAndAGapIsFetched) {
    const auto clan = Enter("{name: 'a'}");
    const auto rename = [](std::string_view name) { return data::Data::GetDelta({{"name", ""}}, {{"name", name}}); };
    // From version 4, the deltas 5 and 6 apply in turn. The second 6 is a repeat and is dropped,
    // and 8 leaves out 7, so the name stays c and the client fetches from 6.
    for (const auto &[version, name] : {std::pair{5, "b"}, {6, "c"}, {6, "x"}, {8, "y"}})
        clan->applyDelta(rename(name), version);
    EXPECT_EQ(clan->displayName(), "c");
    EXPECT_EQ(Answer("{r: {v: 8, d: {name: 'd'}}}"), R"(clan.fetch {"v":6,"id":"c1"})");
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Manager().currentClan()->displayName(), "d");
}

TEST_F(ClanTest, UnreadableAnswersEndTheFetchingAndTheSyncing) {
    const auto attempts = [this](std::string_view answer) {
        int count = 0;
        // The limit of 50 ends the loop if the client keeps trying. Between answers pass 500 steps
        // of 100 milliseconds, so that a delayed attempt can be queued.
        for (; count < 50 && Answer(answer) != "nothing"; ++count)
            Step(500, TimeSpan::FromMilliseconds(100));
        return count;
    };
    Enter("{}")->fetchFromVersion(4);
    EXPECT_EQ(attempts("{r: {d: 7}}"), 6);

    Manager().OnSyncFail.Add([this] { heard += "failed"; });
    Manager().syncUser();
    // The sync just begun is still unanswered, so create is refused at once.
    Manager().create("new", [](const ClanPtr &) {}, failure);
    EXPECT_EQ(Heard(), CurrentlySyncingError().what());
    EXPECT_EQ(attempts("{_error: {message: 'Timeout'}}"), 10);
    EXPECT_EQ(Heard(), "failed");
    EXPECT_FALSE(Manager().currentClan());
}

}
}
