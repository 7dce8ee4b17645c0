/*
 * Runs the inbox service against a pretended backend and checks the requests it sends, the
 * messages it returns, its refusals and its events. The service works for whoever is logged in, so
 * a test logs in as one player to send and as another to read. The fixture writes created, updated
 * and deleted messages into one list, whose order the tests compare. Faults given to the backend
 * replace its answers to the next requests.
 */
#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "InboxSdk/InboxService.h"
#include "StandIns/Backend/Clubs/Clubs.h"

#include <fstream>

namespace Kelvane::InboxSdk {
namespace {

using StandIns::Answer;
using StandIns::Fault;
using testing::ElementsAre;
using Ids = std::vector<std::string>;

// The kind is chosen per object, so one struct can stand for different types of message. It is not
// a described field and therefore isn't sent among the data, and a Parcel built from received data
// has an empty kind.
struct Parcel : IMessageContent {
    Parcel(std::string kind, int32_t quantity) : kind(std::move(kind)), Quantity(quantity) {}
    explicit Parcel(const Dictionary &data) : Quantity(Convert<int32_t>(data["Quantity"])) {}
    std::string Type() const override { return kind; }
    static void Describe(TypeDescription<Parcel> type) { type.Field<&Parcel::Quantity>("Quantity"); }

    std::string kind;
    int32_t Quantity;
};

// Players from content/backend/people.json. Marlo has a team, but his friend isn't in it.
const std::string marlo = "player-marlo", hisFriend = "player-009", stranger = "player-002";

class InboxTest : public AccountTest {
protected:
    InboxTest() : AccountTest("content/backend") {
        Start();
        InboxService::Init();
        Inbox().OnMessageCreated.Add([this](const MessagePtr &message) { heard.push_back("+" + *message->Id()); });
        Inbox().OnMessageUpdated.Add([this](const std::string &id) { heard.push_back("~" + id); });
        Inbox().OnMessageDeleted.Add([this](const std::string &id) { heard.push_back("-" + id); });
    }
    static IInboxService &Inbox() { return *InboxService::Service(); }
    void Be(const std::string &player) {
        // The guest has to be linked first, so that the login leads to this player's account. A
        // failed ASSERT leaves only this helper, not the test.
        backend.Steer<StandIns::Accounts>()->Link(player, "guest", player);
        ASSERT_EQ(LogIn(player), player);
    }
    MessagePtr Send(const std::string &recipient, std::string kind = "send_life_v3") {
        return Await(Inbox().Create(recipient, CreateMessage<Parcel>{Parcel(std::move(kind), 2), 60}));
    }
    // Returns 0 if the call is not refused.
    static int32_t StatusOfRefusal(const std::function<void()> &call) {
        try {
            call();
            return 0;
        } catch (const InboxException &refusal) {
            // Other exceptions pass through and fail the test, and so does a refusal without
            // errors, because of at(0).
            return refusal.ServiceErrors().Errors.at(0).Status;
        }
    }

    Ids heard;
};

TEST_F(InboxTest, AMessageIsSentReadFlaggedAndDeleted) {
    EXPECT_THROW(Await(Inbox().GetAll()), CommonSdk::HttpServiceUnauthorizedException);
    Be(marlo);
    const std::string id = *Send(hisFriend)->Id();
    const StandIns::Request sent = backend.Requests("/inbox/").at(0);
    EXPECT_EQ(sent.body, R"({"data":{"dataType":"send_life_v3","ttl":60,"data":{"Quantity":2}}})");
    EXPECT_EQ(sent.Header("Accept"), "application/vnd.api+json");
    EXPECT_THAT(Await(Inbox().GetAll()), testing::IsEmpty());
    EXPECT_EQ(StatusOfRefusal([&] { Await(Inbox().Get(id)); }), 404);

    Be(hisFriend);
    const MessagePtr message = Await(Inbox().GetAll()).at(0);
    EXPECT_EQ(message->Sender(), marlo);
    EXPECT_EQ(message->GetData<Parcel>().Quantity, 2);
    EXPECT_EQ(message->ExpiresAt() - message->CreatedAt(), 60'000);

    // The fault hits a single request. As that update fails, the message object keeps its old
    // flags, and only the next one, which succeeds, marks it as read.
    backend.AddFault("/inbox/", Fault::Status(500));
    EXPECT_ANY_THROW(Await(Inbox().Update(message, true, true)));
    EXPECT_FALSE(message->IsRead());
    EXPECT_EQ(Await(Inbox().Update(message, true, false)), id);
    EXPECT_TRUE(message->IsRead());
    EXPECT_EQ(Await(Inbox().Get(id))->ToString(),
              "<InboxSdk.Message Id='" + id +
                  "' read=True settled=False dataType='send_life_v3' data=(Quantity –> 2)>");

    Await(Inbox().Delete(message));
    EXPECT_THAT(Await(Inbox().GetAll()), testing::IsEmpty());
    // Deleting a message that is gone succeeds and is announced again, hence the second "-" in the
    // list below.
    EXPECT_EQ(Await(Inbox().Delete(id)), id);
    EXPECT_THAT(heard, ElementsAre("+" + id, "~" + id, "-" + id, "-" + id));
}

TEST_F(InboxTest, LivesPassBetweenFriendsAndRewardsWithinATeam) {
    Be(marlo);
    const Ids team = backend.Steer<StandIns::Clubs>()->MembersOf("team-01");
    // Either end of the list will do, provided it is not Marlo himself, so the team needs at least
    // two members.
    const std::string mate = team.front() == marlo ? team.back() : team.front();
    // 0 means accepted. Lives need friendship and rewards a shared team, which the friend lacks.
    // Marlo can't send a life to himself.
    const std::tuple<std::string, std::string, int32_t> cases[] = {
        {hisFriend, "request_life_v3", 0}, {stranger, "request_life_v3", 403}, {stranger, "send_life_v3", 403},
        {mate, "team_reward", 0},          {hisFriend, "team_reward", 403},    {marlo, "send_life_v3", 403}};
    for (const auto &each : cases) {
        EXPECT_EQ(StatusOfRefusal([&] { Send(get<0>(each), get<1>(each)); }), get<2>(each))
            << get<1>(each) << " to " << get<0>(each);
    }
}

TEST_F(InboxTest, MessagesAreDeletedInBatchesOrExpire) {
    Be(marlo);
    const Ids ids{*Send(hisFriend)->Id(), *Send(hisFriend)->Id(), *Send(hisFriend)->Id()};
    Be(hisFriend);
    heard.clear();
    Await(Inbox().Delete(Ids{ids[0], "missing", ids[2]}));
    // The batch is announced from its last id to its first, and the unknown id is announced as
    // deleted, too.
    EXPECT_THAT(heard, ElementsAre("-" + ids[2], "-missing", "-" + ids[0]));
    EXPECT_EQ(Await(Inbox().GetAll()).size(), 1u);

    // The messages were sent with a ttl of 60, which has run out after this.
    backend.Steer()->MoveClock(TimeSpan::FromSeconds(60));
    EXPECT_EQ(StatusOfRefusal([&] { Await(Inbox().Get(ids[1])); }), 404);
    EXPECT_THAT(Await(Inbox().GetAll()), testing::IsEmpty());
}

TEST_F(InboxTest, OnlyTheSeedSendsAsAdminAndOnlyOnce) {
    std::filesystem::create_directories(folder / "seed/player-inbox");
    std::ofstream(folder / "seed/player-inbox/welcome.json") << R"({"dataType": "life", "ttl": 60, "data": {}})";
    backend.ReadSeed(folder / "seed");
    LogIn();
    const MessagePtr gift = Await(Inbox().GetAll()).at(0);
    EXPECT_EQ(gift->Sender(), "admin");
    Await(Inbox().Delete(gift));
    EXPECT_THAT(Await(Inbox().GetAll()), testing::IsEmpty());
}

TEST_F(InboxTest, OddAnswersAndIdsAreTakenForWhatTheyAre) {
    LogIn();
    // Both calls below get an empty answer with a status of success, read as no messages and as a
    // message without an id.
    backend.AddFault("/inbox/", Fault::Scripted(Answer::OfJson(Dictionary(), 206)), 2);
    EXPECT_THAT(Await(Inbox().GetAll()), testing::IsEmpty());
    EXPECT_EQ(Await(Inbox().Get("a/b"))->Id(), std::nullopt);
    EXPECT_THAT(backend.Requests("/inbox/").back().path, testing::EndsWith("/messages/a%2Fb"));

    backend.AddFault("/inbox/", Fault::Scripted(Answer::OfJson(Dictionary{{"errors", List()}}, 409)));
    EXPECT_THAT([&] { Await(Inbox().GetAll()); }, testing::ThrowsMessage<InboxException>(R"({"errors":[]})"));

    backend.ForgetRequests();
    // Within a path these ids would vanish or name another level, so they must be refused before
    // anything is sent.
    for (const std::string id : {"", ".", ".."})
        EXPECT_THROW(Await(Inbox().Delete(id)), ArgumentError) << id;
    EXPECT_THAT(backend.Requests("/inbox/"), testing::IsEmpty());
}

TEST_F(InboxTest, EveryFutureEndsWhateverTheBackendDoes) {
    LogIn();
    for (const auto &[name, fault] : BadBackends()) {
        if (fault.answer.status == 201)
            continue;
        backend.AddFault("/inbox/", fault, 100);
        const FuturePtr<> calls[] = {Inbox().GetAll(), Inbox().Get("1"),
                                     Inbox().Create("bo", CreateMessage<Parcel>{Parcel("life", 1), 60}),
                                     Inbox().Update("1", {}), Inbox().Delete(Ids{"1"})};
        size_t failures = 0;
        for (const FuturePtr<> &call : calls)
            call->Catch([&](const std::exception_ptr &) { ++failures; });
        // The callbacks write to a counter of this turn of the loop, so the futures have to end
        // within these 400 seconds.
        Step(400, TimeSpan::FromSeconds(1));
        EXPECT_EQ(failures, std::size(calls)) << name;
        backend.ClearFaults();
    }
    EXPECT_THAT(heard, testing::IsEmpty());
}

}
}
