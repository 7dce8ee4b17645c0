#include "Game/Accounts/DeviceFixture.h"

#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/InboxManager.h"
#include "Game/Inbox/InboxMessageModels.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Player/Inventory.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Json.h"
#include "StandIns/Backend/Protocol/PlainInbox.h"
#include "StandIns/Backend/Social/PlayerInboxes.h"
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class InboxTest : public DeviceTest {
protected:
    // The service is resolved on each call, so the reference is right after Start has begun a new
    // run.
    static InboxV3Manager &Current() { return *Norvex::ServiceRef<InboxV3Manager>(); }
    static IInboxManager &Older() { return *Norvex::ServiceRef<IInboxManager>(); }
    static int32_t CountOf(std::string_view item) {
        return Player().GetComponent<IInventory>()->GetCurrency(item)->Quantity();
    }

    void Deliver(std::string_view type, int count = 1, std::string_view data = "{}") {
        const Dictionary message{{"dataType", type}, {"ttl", 6000}, {"data", Json::Parse(data)}};
        for (int i = 0; i < count; ++i) {
            backend.Steer<StandIns::PlayerInboxes>()->Deliver("player-001", PlayerId(), message);
            // The clock moves on by a millisecond so that no two messages are delivered at the
            // same time.
            clock.Advance(TimeSpan::FromMilliseconds(1));
        }
    }
    // This counts what the backend holds, which can differ from the list in the game while a
    // deletion has failed.
    size_t MessagesAtService() { return backend.Steer<StandIns::PlayerInboxes>()->MessagesOf(PlayerId()).Count(); }
    void Fetch() {
        // Both inboxes only begin their requests here. The steps give the answers time to arrive
        // before a test reads the lists.
        Current().GetRemoteMessages();
        Older().GetRemoteMessages();
        Step(10, frame);
    }
    // Accepts a message as the panels do.
    static bool Accept(const MessageV3Data &record) {
        bool isAccepted = false;
        // The id is made from the message, its sender and its data, so the payment is tied to the
        // gift and not to this one call.
        const std::string present = InboxV3Message::PresentId(record.Id(), record.Sender().value_or(""), record.Data());
        // The older inbox does the processing for both kinds, so a message of the current one
        // passes through it too.
        Older().ProcessMessages([&] {
            // The result stays false unless the action runs and the model accepts, so a present
            // that is not paid out counts as not accepted.
            Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRESENT, present, [&] {
                isAccepted = Current().GetInboxMessageModel(record)->OnAccept(
                    InboxV3Manager::ConvertMessageV3DataToMessageV1(record), {});
            });
        });
        return isAccepted;
    }
    // Messages of the older kind go straight to their model, without the guard of PaidOnce.
    static bool Accept(const Message &message) {
        bool isAccepted = false;
        Older().ProcessMessages([&] { isAccepted = Older().GetInboxMessageModel(message)->OnAccept(message, {}); });
        return isAccepted;
    }
    static Message AdminGift(std::string subType, std::string_view data) {
        Message message;
        message.FromObject(Json::Parse(R"({"id": "gift", "type": "adminGift", "fromId": "admin"})"));
        // The data is kept in two forms, the raw dictionary and the typed fields read from it,
        // since the models may look at either.
        message.GenericData = Json::Parse(data).AsDictionary();
        message.data.emplace().FromObject(message.GenericData);
        // The subtype is set last, after the typed fields have been read, and only there. The raw
        // dictionary does not contain it unless the test puts it in.
        message.data->subType = std::move(subType);
        return message;
    }
};

TEST_F(InboxTest, TwelveGiftsAndNinetyFiveLivesMakeAHundredRows) {
    PlayOn("phone");
    Deliver("send_life_v3", 95);
    // The gifts come last and are still all kept. Of the 95 + 12 = 107 messages seven have to go,
    // and these are lives, which leaves 88 lives and 12 gifts.
    Deliver("team_reward", 12, R"({"RewardKey": "Coins", "Quantity": 5})");
    Fetch();
    EXPECT_EQ(Current().Messages().size(), 100u);
    EXPECT_EQ(std::ranges::count(Current().Messages(), "team_reward", &MessageV3Data::DataType), 12);
    EXPECT_EQ(Current().InboxSize(), 100);
    // The seven surplus messages are deleted at the service as well, or they would come back with
    // the next fetch.
    EXPECT_EQ(MessagesAtService(), 100u);
    EXPECT_EQ(Current().UnreadMessageCount(), 100);
    Current().SetMessagesAsRead({Current().Messages()[0].Id()});
    EXPECT_EQ(Current().UnreadMessageCount(), 99);
}

TEST_F(InboxTest, AnAcceptedLifePaysOnceWhateverBecomesOfItsDeletion) {
    PlayOn("phone");
    // The player begins with 5 hearts, so taking 3 leaves 2 and gives the life room to be
    // accepted.
    Player().GetComponent<IInventory>()->GetCurrency("Hearts")->Consume(3);
    Deliver("send_life_v3");
    Fetch();
    ASSERT_EQ(Current().Messages().size(), 1u);
    const std::string deletion = "/inbox/v1/players/" + PlayerId() + "/messages/" + Current().Messages()[0].Id();
    // Only the request that deletes this one message fails, and only once, so the payment itself
    // is not disturbed.
    backend.AddFault(deletion, StandIns::Fault::Status(500));
    EXPECT_TRUE(Accept(Current().Messages()[0]));
    // The heart is paid, from 2 to 3, although the message is still at the service.
    EXPECT_EQ(CountOf("Hearts"), 3);
    Step(10, frame);
    ASSERT_EQ(MessagesAtService(), 1u);

    // The deletion fails again in the next run, and succeeds after that.
    backend.AddFault(deletion, StandIns::Fault::Status(500));
    // A new run knows of the acceptance only through what was saved.
    Start("phone");
    StepUntil([] { return IsSignedIn(); });
    Fetch();
    // The service still delivers the message, but it is remembered as deleted and kept out of the
    // list while its deletion is tried again.
    EXPECT_EQ(Current().Messages().size(), 0u);
    Fetch();
    EXPECT_EQ(Current().Messages().size(), 0u);
    EXPECT_EQ(MessagesAtService(), 0u);
    // Once the service no longer has the message, the note of its deletion is not needed and is
    // dropped, so the saved list does not grow.
    Fetch();
    EXPECT_EQ(Player().GetComponent<InboxV3Data>()->DeletedMessages().Count(), 0u);
    EXPECT_EQ(CountOf("Hearts"), 3);
}

TEST_F(InboxTest, AHeartThatComesTwiceCountsOnce) {
    PlayOn("phone");
    // Each delivery is a new message at the service, but all carry the same SendingId, by which
    // the game knows them as one heart.
    const auto comesAgain = [&] {
        Deliver("send_life_v3", 1, R"({"SendingId": "heart"})");
        Fetch();
        return Current().Messages().size();
    };
    EXPECT_EQ(comesAgain(), 1u);
    EXPECT_FALSE(Accept(Current().Messages()[0])) << "he has all";
    EXPECT_EQ(comesAgain(), 1u);
    // The second copy is removed at the service too, and the one that was refused stays.
    EXPECT_EQ(MessagesAtService(), 1u);
    Player().GetComponent<IInventory>()->GetCurrency("Hearts")->Consume(3);
    EXPECT_TRUE(Accept(Current().Messages()[0]));
    // After the heart is accepted, a further copy is not shown at all. The check after Start makes
    // sure that this is remembered across runs.
    EXPECT_EQ(comesAgain(), 0u);
    Start("phone");
    StepUntil([] { return IsSignedIn(); });
    EXPECT_EQ(comesAgain(), 0u);
    EXPECT_EQ(MessagesAtService(), 0u);
}

TEST_F(InboxTest, AnotherPlayerOfTheDeviceSeesNothingOfTheFirstOnesMessages) {
    PlayOn("phone", 3);
    Deliver("team_reward", 1, R"({"RewardKey": "Coins", "Quantity": 5})");
    Fetch();
    ASSERT_EQ(Current().Messages().size(), 1u);
    // With every request to the inbox failing, the second player's list cannot be filled from the
    // service. It is empty only if the first player's messages were dropped at the change of
    // player.
    backend.AddFault("/inbox/", StandIns::Fault::Status(503), StandIns::Backend::Always);
    Account().Link(NetworkAccount("902"));
    Outcome();
    ASSERT_EQ(PlayerId(), "player-marlo");
    EXPECT_THAT(Current().Messages(), testing::IsEmpty());
}

TEST_F(InboxTest, WhatAnotherDeviceHasTakenLeavesBothLists) {
    PlayOn("phone");
    Deliver("team_reward", 1, R"({"RewardKey": "Coins", "Quantity": 5})");
    Fetch();
    ASSERT_EQ(Current().Messages().size(), 1u);
    ASSERT_EQ(Older().Messages().size(), 1u);
    // The state at the backend is changed directly, as if another device had taken the messages.
    // An empty Value removes the entry from the player's data.
    const auto player = backend.Steer<StandIns::PlayerStates>()->PlayerOfAccount(PlayerId());
    for (const std::string &taken : {"inbox." + Older().Messages()[0].id, "inboxV3." + Current().Messages()[0].Id()})
        backend.Steer<StandIns::PlayerStates>()->Change(player, taken, Value());
    // The new name gives the game a change to save, and the exchange with the service brings back
    // the two removals. Fetch is not called, so the lists have to follow the player's data by
    // themselves.
    Player().SetName("Somebody");
    Step(20, frame);
    EXPECT_THAT(Older().Messages(), testing::IsEmpty());
    EXPECT_THAT(Current().Messages(), testing::IsEmpty());
}

TEST_F(InboxTest, APaidGiftReachesItsTeammateOnceWhateverFailsAtFirst) {
    PlayOn("phone");
    const Norvex::ServiceRef<ClubsServiceWrapper> clubs;
    clubs->ErrorGetUserTooEarly = false;
    clubs->Join("team-02");
    Step(10, frame);
    // Any member will do as the receiver, so the first of the club is taken. The club must have
    // one.
    const std::string mate = clubs->CurrentClubUser()->Get(0).CurrentClub->Users.begin()->first;
    const auto arrived = [&] { return backend.Steer<StandIns::PlayerInboxes>()->MessagesOf(mate).Count(); };
    const size_t before = arrived();
    const Dictionary busy{{"errors", List{Dictionary{{"status", 503}, {"detail", "Later"}}}}};
    // The first attempt is turned down with a 503, so nothing reaches the teammate and the gift
    // has to wait in the game.
    backend.AddFault("/" + mate + "/messages", StandIns::Fault::Scripted(StandIns::Answer::OfJson(busy, 503)));
    Current().SendGifts({"Coins", 25}, {mate});
    Step(10, frame);
    EXPECT_EQ(arrived(), before);
    // The first visit sends the waiting gift. The second must not send it again, so the count
    // stays at one more than before.
    for (int visit = 0; visit < 2; ++visit) {
        Fetch();
        EXPECT_EQ(arrived(), before + 1);
    }

    // If the answer is lost, the message arrives twice, both times with the same id.
    backend.AddFault("/" + mate + "/messages", StandIns::Fault::Lost());
    Current().SendGifts({"Coins", 25}, {mate});
    // One gift had arrived before. This one arrives, its answer is lost, and it is sent again,
    // which makes three more than at the start.
    StepUntil([&] {
        Current().GetRemoteMessages();
        return arrived() == before + 3;
    });
    const List messages = backend.Steer<StandIns::PlayerInboxes>()->MessagesOf(mate);
    ASSERT_EQ(messages.Count(), before + 3);
    // Places are counted from the end, so 1 is the newest message.
    const auto sendingId = [&](size_t place) {
        const Dictionary message = messages[messages.Count() - place].AsDictionary()["attributes"].AsDictionary();
        return Convert<std::string>(message["data"].AsDictionary()[InboxV3Message::SENDING_ID]);
    };
    // The newest two are the same gift sent twice, and the shared id lets the receiver count it
    // once. The third from the end is the gift sent before, which needs an id of its own or it
    // would be taken for a copy.
    EXPECT_EQ(sendingId(1), sendingId(2));
    EXPECT_NE(sendingId(1), sendingId(3));
}

TEST_F(InboxTest, AFriendsWishIsGrantedOnceThoughTheGameEndsWithoutALine) {
    PlayOn("phone");
    // The invitation makes player-001 a friend before the wish arrives.
    Kelvane::WendalSocialGraphSdk::WendalSocialGraph::Service()->AcceptInvite("player-001", "deeplink", "1");
    Step(10, frame);
    Deliver("request_life_v3");
    Fetch();
    ASSERT_EQ(Current().Messages().size(), 1u);
    // From here on every request fails, so the wish is granted without a line and the heart can
    // only be kept for later.
    backend.AddFault("/", StandIns::Fault::Status(503), StandIns::Backend::Always);
    EXPECT_TRUE(Accept(Current().Messages()[0]));
    Step(10, frame);
    // The sending is noted in the player's data at once, before the service has heard of it.
    EXPECT_EQ(Player().GetComponent<InboxV3Data>()->SentMessages().Count(), 1u);
    const auto hearts = [&] {
        // The messages are searched as text, so the type is found wherever it stands in them.
        return std::ranges::count_if(
            backend.Steer<StandIns::PlayerInboxes>()->MessagesOf("player-001").Items(),
            [](const Value &message) { return Json::Stringify(message).find("send_life_v3") != std::string::npos; });
    };
    // The count is taken while the requests still fail, so the heart that waits is not yet in it.
    const auto before = hearts();
    backend.ClearFaults();
    Start("phone");
    StepUntil([] { return IsSignedIn(); });
    for (int visit = 0; visit < 2; ++visit) {
        // The first visit sends the heart that was saved in the earlier run, and the second finds
        // nothing left to send.
        Fetch();
        EXPECT_EQ(hearts(), before + 1);
    }
    EXPECT_TRUE(Player().GetComponent<InboxV3Data>()->GiftsToSend().IsEmpty());
}

TEST_F(InboxTest, LivesWaitWhileThePlayerHasAll) {
    PlayOn("phone");
    Deliver("send_life_v3", 2);
    Fetch();
    const Norvex::ServiceRef<Norvex::IPopupService> popups;
    // Popups left from the start are cleared first, so that the next one to show can only come
    // from the refusals below.
    popups->ClearPopups();
    StepUntil([&] { return !popups->Showing(); });
    // The list is copied because accepting a message may change the one in the inbox during the
    // loop.
    const std::vector<MessageV3Data> lives = Current().Messages();
    for (const MessageV3Data &life : lives)
        EXPECT_FALSE(Accept(life));
    StepUntil([&] { return popups->CurrentPopupConfig() != nullptr; });
    EXPECT_EQ(popups->CurrentPopupConfig()->type, CanvasViewType::BASIC_MESSAGE);
    // Two lives were refused, but the player is told once: no second popup waits behind the first.
    EXPECT_FALSE(popups->NextPopup());
    EXPECT_EQ(Current().Messages().size(), 2u);
}

TEST_F(InboxTest, MadeUpFriendsAnswerAndSendSomethingEveryDay) {
    using Kelvane::WendalSocialGraphSdk::WendalSocialGraph;
    PlayOn("phone");
    WendalSocialGraph::Service()->AcceptInvite("player-003", "deeplink", "1");
    Step(10, frame);
    Fetch();
    std::vector<std::string> sentTo;
    // The handler joins the friend and the gift into one text, so a single comparison checks both
    // as well as the number of events.
    Norvex::Services::Event()->AddEventHandler<SocialEventSent>(
        [&](SocialEventSent &event) { sentTo.push_back(event.FriendIds.at(0) + event.GiftId); });
    EXPECT_TRUE(Current().CanSendMessageDataType("request_life_v3", "player-003"));
    EXPECT_FALSE(Current().CanSendMessageDataType("request_life_v3", ""));
    Current().SendMessages(RequestLifeMessageContent(), {"player-003"});
    // One request to a friend closes the way for another of the same type until time has passed.
    EXPECT_FALSE(Current().CanSendMessageDataType("request_life_v3", "player-003"));
    Step(10, frame);
    EXPECT_THAT(sentTo, ElementsAre("player-003Hearts"));

    // The clock goes on from where the last call left it, so the times add up: 50 seconds, then
    // 62, then 122, and then three days more.
    const auto typesAfter = [&](TimeSpan time) {
        clock.Advance(time);
        Fetch();
        Texts types;
        for (const MessageV3Data &record : Current().Messages())
            types.push_back(record.DataType());
        return types;
    };
    EXPECT_THAT(typesAfter(TimeSpan::FromSeconds(50)), testing::IsEmpty());
    EXPECT_THAT(typesAfter(TimeSpan::FromSeconds(12)), ElementsAre("send_life_v3"));
    EXPECT_THAT(typesAfter(TimeSpan::FromSeconds(60)),
                testing::UnorderedElementsAre("send_life_v3", "send_life_v3", "request_life_v3"));
    EXPECT_EQ(typesAfter(TimeSpan::FromDays(3)).size(), 5u);
    // By now the old request has run out. Its note is gone from the saved data and the friend can
    // be asked again.
    EXPECT_TRUE(Current().CanSendMessageDataType("request_life_v3", "player-003"));
    EXPECT_EQ(Player().GetComponent<InboxV3Data>()->SentMessages().Count(), 0u);
}

TEST_F(InboxTest, TheOlderInboxTakesGiftsOverAndKeepsAHundred) {
    PlayOn("phone");
    Fetch();
    ASSERT_EQ(Older().Messages().size(), 1u) << "the welcome of the seed";
    const auto send = [&](std::string_view from, std::string_view type, const Dictionary &data) {
        // The older service knows players by their id with "pid" in front, both as sender and as
        // receiver.
        backend.Steer<StandIns::PlainInbox>()->Send(from, "pid" + PlayerId(), type, "", data);
    };
    for (int i = 0; i < 120; ++i)
        send("pidplayer-001", "life", Dictionary());
    for (const char *subType : {"Coins", "Hearts", "nonsense"})
        send("admin", "adminGift", {{"subType", subType}, {"quantity", 10}});
    // Coins sent by a friend are not a gift of the admin and must not be counted as one below.
    send("pidplayer-001", "Coins", {{"quantity", 1000}});
    Fetch();
    // With the welcome there are 1 + 120 + 3 + 1 = 125 messages, of which a hundred are kept.
    EXPECT_EQ(Older().Messages().size(), 100u);
    EXPECT_EQ(Older().InboxSize(), 100);
    const auto isGift = [](const Message &message) { return InboxUtilities::FromAdmin(&message); };
    // The gifts have to stand before everything else in the list.
    EXPECT_TRUE(std::ranges::is_partitioned(Older().Messages(), isGift));
    // These are the welcome and the gifts of coins and hearts. The one with the subtype "nonsense"
    // is dropped.
    EXPECT_EQ(std::ranges::count_if(Older().Messages(), isGift), 3);

    const int32_t coins = CountOf("Coins");
    // The copy keeps the message valid while accepting it removes the original from the inbox.
    const std::vector<Message> messages = Older().Messages();
    // None of the messages sent above has the quantity 50, so this finds the welcome.
    EXPECT_TRUE(Accept(*std::ranges::find_if(messages, [](const Message &gift) { return gift.data->quantity == 50; })));
    EXPECT_EQ(CountOf("Coins"), coins + 50);
    EXPECT_EQ(Older().Messages().size(), 99u);
    // The error ends the processing but undoes nothing: the deletion made before it holds, from 99
    // to 98, and the inbox is free for the next message.
    Older().ProcessMessages([&] {
        Older().DeleteMessage(Older().Messages().back());
        throw Error("a message that cannot be taken");
    });
    // The exchange takes the expected error out of the list while checking it, so it is not left
    // there for later.
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(HasSubstr("cannot be taken")));
    EXPECT_FALSE(Older().IsProcessingMessages());
    EXPECT_EQ(Older().Messages().size(), 98u);
    Start("phone");
    // Only the saved messages are read here, without a fetch, so the 98 must have been stored by
    // the run before.
    Older().GetLocalMessages();
    EXPECT_EQ(Older().InboxSize(), 98);
}

TEST_F(InboxTest, AModelPaysWhatItsMessageSays) {
    PlayOn("phone");
    // Everything starts at 0, so the numbers expected below follow from the gifts alone.
    for (const char *item : {"Coins", "BombBreakerBooster", "SpoonBooster", "Hearts"})
        Player().GetComponent<IInventory>()->GetCurrency(item)->SetQuantity(0);
    // The last number is the total after the gift, not what it adds, so the order of the rows
    // matters. The boosters named "bomb" bring 2, and one more under the full name makes 3. In the
    // bundle the amount 0 still pays 1 coin, while the entry without a name and the bare 5 pay
    // nothing.
    const std::tuple<const char *, const char *, const char *, int32_t> gifts[] = {
        {"Hearts", R"({"quantity": 3})", "Hearts", 3},
        {"bundle", R"({"data": [{"name": "Coins", "amount": 0}, {"amount": 9}, 5]})", "Coins", 1},
        {"pregame_booster", R"({"reward": "bomb", "quantity": 2})", "BombBreakerBooster", 2},
        {"pregame_booster", R"({"reward": "BombBreakerBooster", "quantity": 1})", "BombBreakerBooster", 3},
        {"booster", R"({"reward": "SpoonBooster", "quantity": 4})", "SpoonBooster", 4}};
    for (const auto &[subType, data, item, expected] : gifts) {
        const Message gift = AdminGift(subType, data);
        EXPECT_TRUE(Older().GetInboxMessageModel(gift)->ValidateMessage(gift)) << subType;
        EXPECT_TRUE(Accept(gift));
        EXPECT_EQ(CountOf(item), expected) << subType;
    }

    // The gift only serves as a base here: type and sender are replaced to make it a life from a
    // friend.
    Message life = AdminGift("", R"({"quantity": 3})");
    life.type = "life";
    life.fromId = "somebody";
    EXPECT_TRUE(Accept(life));
    EXPECT_EQ(CountOf("Hearts"), 4) << "a friend gives one, whatever he says";

    const std::pair<const char *, const char *> progress[] = {{"set_rr_progress", R"({"type":101})"},
                                                              {"set_shard_progress", R"({"rarityId":"rare"})"}};
    // Both subtypes get the same data, and each model picks what its reward needs. The first gives
    // only a type, the second turns "rarity" into "rarityId", and the quantity 7 appears in
    // neither.
    for (const auto &[subType, reward] : progress) {
        const Message gift = AdminGift(subType, R"({"quantity": 7, "rarity": "rare"})");
        // The pointer is null if the subtype leads to a model of another kind, which the assertion
        // catches before it is used.
        const auto model = dynamic_cast<RewardInboxMessageModel *>(Older().GetInboxMessageModel(gift));
        ASSERT_TRUE(model);
        EXPECT_EQ(Json::Stringify(model->GetRewardData(gift)), reward) << "As its reward reads it";
    }

    // Only the sender and the type differ from a gift of coins by the admin, and that is enough
    // for the model to refuse it.
    Message faked = AdminGift("Coins", R"({"quantity": 1000})");
    faked.fromId = "somebody";
    faked.type = "Coins";
    EXPECT_FALSE(Older().GetInboxMessageModel(faked)->ValidateMessage(faked));
}

}
}
