#include "ClubsSdk/ClubsFixture.h"

namespace Kelvane::ClubsSdk {
namespace {

using StandIns::Fault;

// The body is passed on as it is, so it may be JSON that doesn't fit the call.
Fault Saying(std::string_view json, int status = 200) {
    return Fault::Scripted({.status = status, .body = std::string(json)});
}

TEST_F(ClubsTest, RequestsHaveTheFormThatTheServiceKnows) {
    const std::string me = Become("ada");
    // The id is enough here, because granting puts only that into the path and the amount into the
    // body.
    const ClubGiftRequest gift{.Id = "r1"};
    // The range has no upper end, so only "from" is written and "to" is left out.
    const auto search = SearchArgsBuilder().NumUsers(RangeFilterBuilder().From(3).Build()).Language("en").Name("*");
    // The order of the calls sets the priority, so the name gets 1 and the level 2. The flag says
    // whether to sort downwards: false gives "asc" and true "desc".
    const auto sort = SortArgsBuilder().Name(false).AddSortMetadataParameter("level", true);
    // Each call stands next to the request it must cause, written as method, path, query and body.
    // The slash in "c/1" has to be escaped, or it would split the id into two path segments. A ban
    // is two operations in one patch, and its duration is sent in nanoseconds: 3600 seconds become
    // 3600000000000.
    const std::pair<std::function<FuturePtr<>()>, std::string> cases[] = {
        {[&] { return clubs->Join("c/1"); },
         R"(PATCH /clubs/v1/clubs/c%2F1 [{"operation":"Add","path":"/users/ME","value":{"data":{}}}])"},
        {[&] { return clubs->AcceptRequest("p2"); },
         R"(PATCH /clubs/v1/users/ME/club [{"operation":"Add","path":"/invites/p2","value":{}},)"
         R"({"operation":"Remove","path":"/requests/p2","value":null}])"},
        {[&] { return clubs->Ban("p2", 3600, List()); },
         R"(PATCH /clubs/v1/users/ME/club [{"operation":"Add","path":"/banned/p2","value":{"data":[],"duration":3600000000000}},)"
         R"({"operation":"Remove","path":"/users/p2","value":{"data":[],"duration":3600000000000}}])"},
        {[&] {
             return clubs->ChangeAttributes(ClubPropertiesBuilder().Region(Region::Europe).Metadata("a", 1).Build());
         },
         R"(PATCH /clubs/v1/users/ME/club [{"operation":"Replace","path":"/region","value":"Europe"},)"
         R"({"operation":"Replace","path":"/metadata/a","value":1}])"},
        {[&] { return clubs->Create(ClubAttributesArgsBuilder::Create("A").Build()); },
         R"(POST /clubs/v1/clubs {"data":{"type":"club","id":"clubId","attributes":{"name":"A","image":"","motto":"",)"
         R"("description":"","visibility":"Public","joinPermission":"Public","language":"","country":"",)"
         R"("region":"NotAssigned","maxCapacity":0,"metadata":{},"data":{},"users":{},"requests":{},"invites":{},)"
         R"("banned":{}}}})"},
        {[&] { return clubs->Search(search.Build(), sort.Build(), {}); },
         R"(GET /clubs/v1/clubs filter={"name":"*","language":"en","numUsers":{"from":3}} )"
         R"(page={"offset":"0","limit":"10"} )"
         R"(sort={"name":{"priority":"1","order":"asc"},"metadata":{"level":{"priority":"2","order":"desc"}}} )"},
        {[&] { return clubs->CreateGiftRequest(Hearts(5)); },
         R"(POST /clubs/v1/requests {"data":{"type":"request","attributes":{"requestType":"Hearts","requestAmount":5,)"
         R"("requestData":{},"metadata":{"itemUuid":null,"resourceClass":"Consumable","resourceUsageType":"Immediate"}}}})"},
        {[&] { return clubs->GrantGiftRequest(gift, 3); },
         R"(PATCH /clubs/v1/requests/r1 [{"operation":"Add","path":"giftResponses","value":{"giftedAmount":3}}])"},
        {[&] { return clubs->SendChatMessage("c1", "hi"); },
         R"(POST /clubs-chat/v1/chats/clubs/c1/messages {"data":{"type":"createMessage","attributes":{"text":"hi","data":{}}}})"},
    };
    for (const auto &[call, expected] : cases) {
        // Whether the backend agrees doesn't matter here, but the call must have ended before its
        // request is looked up as the last one received.
        Refusal(call());
        const StandIns::Request sent = backend.Requests("/clubs").back();
        // A space follows every part, so a request without a body ends with one. The expected text
        // of the search does too.
        std::string line = sent.method + " " + sent.path + " ";
        for (const auto &[key, value] : sent.query)
            line += key + "=" + value + " ";
        // The player's id is known only at run time, so it is replaced before the comparison.
        EXPECT_EQ(Replace(line + sent.body, me, "ME"), expected);
        EXPECT_EQ(sent.Header("Accept"), "application/vnd.api+json");
    }
}

TEST_F(ClubsTest, WrongArgumentsSendNothing) {
    Become("ada");
    // The data given when joining must be a dictionary, and a bare number is refused. This call
    // and the next throw by themselves, without a future to wait for.
    EXPECT_THROW(clubs->Join("c1", 5), InvalidOperationError);
    EXPECT_THROW(clubs->Search({.Metadata = Dictionary()}, {}, {}), ArgumentMissingError);
    EXPECT_THROW(Await(clubs->GetClubsInfo({})), ArgumentError);
    // As a path segment ".." means the level above, so with such an id the request would go to
    // another address.
    EXPECT_THROW(Await(clubs->GetChatMessages("..")), ArgumentError);
    EXPECT_THROW(Await(clubs->GetGiftRequest("..")), ArgumentError);
    EXPECT_THROW(Await(clubs->Search(ClubSearchLink{"http://localhost:9/clubs/v1/clubs"})), ArgumentError);
    // An entry without a value adds no operation, and a patch without operations is refused.
    EXPECT_THROW(Await(clubs->ChangeAttributes(ClubPropertiesBuilder().Metadata("a", {}).Build())),
                 EmptyPatchDataError);
    // This has to come last, since it covers all the calls above: none may have reached the
    // backend.
    EXPECT_THAT(backend.Requests("/clubs"), testing::IsEmpty());
}

TEST_F(ClubsTest, AnswersAreReadLenientlyButNotWithoutWhatCounts) {
    Become("ada");
    // The fault is added right before the call, so the call gets exactly this answer.
    const auto answered = [&](std::string_view json, auto call) {
        backend.AddFault("/clubs", Saying(json));
        return Await(call());
    };
    const auto getClub = [&] { return clubs->GetClub("c1"); };
    const auto getUser = [&] { return clubs->GetUser(); };
    const auto getInfo = [&] { return clubs->GetClubsInfo({"c1"}); };

    // Keys and names of enum values are read without regard to case, and a number works as well: 2
    // stands for Private. The id is missing, which does no harm.
    const Club club =
        answered(R"({"Data":{"attributes":{"NAME":"A","visibility":"public","joinPermission":2}}})", getClub);
    EXPECT_EQ(std::tie(club.Name, club.Visibility, club.JoinPermission),
              std::tuple("A", Visibility::Public, JoinPermissionType::Private));
    // Without attributes there is no club to read, so this is an error and not an empty club.
    EXPECT_THROW(answered(R"({"data":{"id":"c1"}})", getClub), FormatError);

    // The total may come as text. It also decides whether the data are read: with a total of 0 the
    // result is empty although an entry is there, and without a total the answer is refused.
    EXPECT_EQ(answered(R"({"meta":{"totalResult":"1"},"data":[{"id":"c1"}]})", getInfo).size(), 1u);
    EXPECT_EQ(answered(R"({"meta":{"totalResult":0},"data":[{"id":"c1"}]})", getInfo).size(), 0u);
    EXPECT_THROW(answered(R"({"data":[]})", getInfo), FormatError);

    // The text stops after "included", so that each case can add its own list and the closing
    // bracket.
    const std::string user = R"({"data":{"attributes":{"bans":{},"requests":{},"invites":{"lost":{}}}},"included":)";
    const ClubUser read = answered(
        user + R"([{"type":"club","id":"1"},{"type":"x"},{"type":"club","id":"2","attributes":{}}]})", getUser);
    // The current club is the first included one that has attributes. Number 1 has none and "x" is
    // not a club, so 2 is taken.
    EXPECT_EQ(read.CurrentClub.value().Id, "2");
    // The invite names a club that isn't among the included ones, so it is dropped.
    EXPECT_THAT(read.Invites, testing::IsEmpty());
    // An included entry without a type can't be sorted in, which makes the whole answer invalid.
    EXPECT_THROW(answered(user + "[{}]}", getUser), FormatError);

    backend.AddFault("/clubs", Saying(R"({"subtype":10,"title":"Odd"})", 400));
    // The status shown comes from the body, which has none, so it is 0 although the answer came
    // with 400. The subtype 10 is reported as Other.
    EXPECT_THAT(Refusal(getClub()).ToString(),
                testing::HasSubstr("Title: Odd, Detail: , StatusCode: 0, Subtype: Other"));
}

TEST_F(ClubsTest, TheUserIsKeptOnTheDeviceOnlyOnRequestAndUntilTheyLeave) {
    Become("ada");
    // Keeping the user has to be switched on. Without that, asking for the kept user throws
    // instead of returning an empty one.
    EXPECT_THROW(clubs->GetCachedUser(), SettingNotEnabledError);
    Become("ada", true);
    Found("Bakers");
    const std::string user = CommonSdk::ToJson(Await(clubs->GetUser()));
    // Signing in again must find the user that was stored before, which is compared as JSON so
    // that every written field counts.
    Become("ada", true);
    EXPECT_EQ(CommonSdk::ToJson(clubs->GetCachedUser()), user);
    Await(clubs->Leave());
    // Leaving the club empties the stored user. The client then knows of no club either, so
    // changing club data throws at once.
    EXPECT_EQ(clubs->GetCachedUser().UserId, "");
    EXPECT_THROW(clubs->UpdateClubData({}), ClubException);

    // This stores the user again, so that the check at the end shows what the 404 does and not
    // what leaving did before.
    Await(clubs->GetUser());
    backend.AddFault("/clubs", Fault::Status(404));
    Refusal(clubs->GetUser());
    EXPECT_EQ(clubs->GetCachedUser().UserId, "");
}

TEST_F(ClubsTest, ActionsAreToldToSubscribersAndToAnalytics) {
    Become("ada");
    std::string events;
    clubs->OnClubCreated.Add([&](const Club &) { events += "created "; });
    // The motto is still empty when the club is founded, so an update told by mistake at that
    // point would show as an additional space.
    clubs->OnClubUpdated.Add([&](const Club &club) { events += club.Motto + " "; });
    clubs->OnClubLeft.Add([&](const Club &) { events += "left"; });

    const Club club = Found("Bakers");
    Await(clubs->ChangeMotto("updated"));
    // The ban is refused, as "p2" is not a member, but the attempt is reported all the same.
    Refusal(clubs->Ban("p2", 0));
    Await(clubs->CreateGiftRequest(GiftRequestAttributesBuilder::Create("Hearts", 5, std::nullopt).Build()));
    const std::string gift = R"({"id":"r1","attributes":{"requestType":"Hearts","giftedAmount":2,)"
                             R"("metadata":{"resourceClass":"C","resourceUsageType":"U"},)"
                             R"("giftResponses":[{"giftedBy":"p2","giftedAmount":2}]}})";
    // Nobody has given anything at the backend, so the answer is scripted. The same JSON serves as
    // the request to redeem, which keeps both sides alike.
    backend.AddFault("/requests", Saying("{\"data\":" + gift + "}"));
    Await(clubs->RedeemGiftRequest(CommonSdk::FromJson<ClubGiftRequest>(gift)));
    Await(clubs->Leave());
    // The player has left by now. The report therefore has no club and the member type Other,
    // although the call names the club.
    Refusal(clubs->AcceptInvite(club.Id));

    EXPECT_EQ(events, "created updated left");
    // The club's id is different in each run and the quotes only make the lines hard to read, so
    // both are evened out first.
    for (std::string &line : reports->lines)
        line = Replace(Replace(line, club.Id, "c1"), "\"", "");
    EXPECT_THAT(
        reports->lines,
        testing::ElementsAre(
            "CREATE_CLUB {memberType:Other,action:RequestCreateClub,clubId:null,targetUserIdentifier:null}",
            "KICK_OUT_FROM_CLUB "
            "{memberType:Leader,action:KickOutFromClub,clubId:c1,targetUserIdentifier:{type:PlayerId,value:p2}}",
            testing::StartsWith("REDEEM_GIFT_REQUEST "
                                "{action:CompleteGiftRequest,clubId:c1,requestId:r1,actionsItems:{Hearts:{"
                                "resourceClass:C,resourceUsageType:U,quantity:2}},result:"),
            "COMPLETE_GIFT_REQUEST "
            "{action:CompleteGiftRequest,clubId:c1,requestId:r1,acceptedGifts:[{resourceQuantity:{resourceClass:C,"
            "resourceUsageType:U,quantity:2},userId:p2}]}",
            "LEAVE_CLUB {memberType:Leader,action:LeaveClub,clubId:c1,targetUserIdentifier:null}",
            "ACCEPT_JOIN "
            "{memberType:Other,action:AcceptJoinRequest,clubId:null,targetUserIdentifier:{type:PlayerId,value:null}}"));
}

TEST_F(ClubsTest, WithABadBackendEachFutureEndsOnce) {
    Become("ada");
    // The club and the gift request are made while the backend still works, because the calls
    // below need them.
    const Club club = Found("Bakers");
    const ClubGiftRequest gift = Await(clubs->CreateGiftRequest(Hearts(5)));
    struct Case {
        Fault fault;
        bool succeeds;
        // What the failed change logs.
        std::string complaint;
    };
    const Case cases[] = {
        {Fault::Slow(TimeSpan::FromSeconds(2)), true},
        {Fault::Status(500), false},
        {Fault::Malformed(), false, "Error: Unable to change attributes. Message: "},
        {Fault::CutOff(), false, "Unable to change attributes. Message: "},
        // This must be the last case: after it the device counts as offline.
        {Fault::Silent(), false, "Warn: Unable to change attributes. Message: "},
    };
    for (const auto &[fault, succeeds, complaint] : cases) {
        // This throws away what earlier steps have logged, so that the check at the end sees only
        // the complaints of this case.
        TakeComplaints();
        // The fault stays until it is cleared, since it has to hit every one of the calls below
        // and not just the first.
        backend.AddFault("/clubs", fault, StandIns::Backend::Always);
        std::vector<FuturePtr<>> futures = {clubs->ChangeMotto("m"),
                                            clubs->GetUser(),
                                            clubs->GetClub(club.Id),
                                            clubs->Search({.Name = "*"}, {}, {}),
                                            clubs->GetGiftRequests({}, {}),
                                            clubs->GetGiftRequest(gift.Id),
                                            clubs->SendChatMessage(club.Id, "hi"),
                                            clubs->UpdateUserDataBlob({})};
        // The answer to a deletion has no body to be cut off.
        if (!succeeds && fault.kind != Fault::Kind::CutOff)
            futures.push_back(clubs->DeleteGiftRequest(gift));
        // The callbacks count into one number. A future that ends twice would push it above the
        // number of futures, and one that never ends would leave it below.
        size_t endings = 0;
        for (const FuturePtr<> &future : futures)
            future->Finally([&] { ++endings; });
        // Up to 600 seconds of game time pass, which gives the client the chance to give up on a
        // backend that never answers. The loop stops early once all have ended.
        for (int frame = 0; frame < 600 && endings < futures.size(); ++frame)
            Step(1, TimeSpan::FromSeconds(1));
        backend.ClearFaults();
        // A few more frames give a late second ending the chance to show before the count is
        // checked.
        Step(3);

        // The test must stop here if a future is still open, because the loop below reads how each
        // of them ended.
        ASSERT_EQ(endings, futures.size());
        for (const FuturePtr<> &future : futures)
            EXPECT_EQ(!future->Exception(), succeeds) << int(fault.kind);
        // Without an expected complaint there must be none of this kind. That holds for the slow
        // answer, which succeeds, and also for the status 500, which fails.
        if (complaint.empty())
            EXPECT_THAT(TakeComplaints(), testing::Not(testing::Contains(testing::HasSubstr("Unable to"))));
        else
            EXPECT_THAT(TakeComplaints(), testing::Contains(testing::HasSubstr(complaint)));
    }
}

}
}
