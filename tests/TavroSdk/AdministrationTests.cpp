#include "AuthSdk/AccountFixture.h"

#include "TavroSdk/HostsideTavroService.h"

namespace Kelvane::TavroSdk {
namespace {

using StandIns::Fault;

// The client against the service that stands in for the real one.
class AdministrationClientTest : public AccountTest {
protected:
    AdministrationClientTest() {
        Start();
        client = ClientOf("production");
    }

    // The environment is the last part of the endpoint's path. Each one has its own records: what
    // is made in "production" isn't found in "staging".
    std::shared_ptr<ITavroService> ClientOf(const std::string &environment) {
        return ServiceInjector(TavroSettingsBuilder::Create()
                                   .Endpoint(backend.Address() + "/administration/" + environment)
                                   .SecurityToken(AdministrationKey::Current())
                                   .GameId("tarrowby")
                                   .Build())
            .Service()
            .Value();
    }
    std::shared_ptr<const Response<TavroModification>> Create(std::string_view name) {
        return Await(client->CreateModification(TavroModification::Create("tarrowby", name, "Setup")));
    }
    // Each name is followed by a space, the last one too, so two records named "b" give "b b ".
    std::string NamesOf(const std::string &query, int32_t limit = -1) {
        const auto page = Await(client->GetModifications(ParamsGet{.query = query, .limit = limit}));
        std::string names;
        for (const auto &each : OrEmpty(page->Data))
            names += *each.Data->Name + " ";
        return names;
    }

    std::shared_ptr<ITavroService> client;
};

TEST_F(AdministrationClientTest, EveryKindGoesUpAndComesBack) {
    const auto me = Await(client->GetMe());
    EXPECT_EQ(me->Name, "Workbench");

    // Takes one kind of record through create, change and search. The methods come as member
    // pointers, which carry no default arguments, so the -1 has to be written out. A failed ASSERT
    // leaves only this lambda, and the next kind is still tried.
    const auto trip = [&]<typename Resource>(const std::shared_ptr<Resource> &resource, auto create, auto change,
                                             auto list) {
        resource->Name = "it's new";
        const auto made = Await(((*client).*create)(RequestBody<Resource>(resource), -1));
        ASSERT_TRUE(made && made->Data->Id && made->Data->CreatedAt > 0) << typeid(Resource).name();
        // The change starts from a copy of the answer because it needs the id that the service
        // gave.
        Resource changed = *made->Data;
        changed.Name = "it's changed";
        EXPECT_EQ(Await(((*client).*change)(RequestBody<Resource>(changed), -1))->Data->CreatedAt,
                  made->Data->CreatedAt);
        // The apostrophe is there to test the quoting: the query becomes name IN ('it''s
        // changed').
        const ParamsGet p{.query = ParamsGet::ToSqlQueryFindByColumn({"it's changed"}, "name")};
        const auto found = Await(((*client).*list)(p));
        ASSERT_EQ(found->Total, 1);
        EXPECT_EQ(OrEmpty(found->Data)[0].Id, made->Id);
    };
    using Client = ITavroService;
    const auto test = TavroABTest::Create("tarrowby", "", "Setup");
    // A new test has null for its groups; an empty map is sent here instead.
    test->Groups = OrderedMap<TavroABTest::ABTestGroup>();
    trip(TavroAction::Create("tarrowby", "", "gift", Template::Create("raw", {{"coins", 5}}), ActionMetadata{true}),
         &Client::CreateAction, &Client::UpdateAction, &Client::GetActions);
    trip(TavroModification::Create("tarrowby", "", "Setup"), &Client::CreateModification, &Client::PatchModification,
         &Client::GetModifications);
    trip(test, &Client::CreateABTest, &Client::UpdateABTest, &Client::GetABTests);
    trip(std::make_shared<TavroDeviceGroup>(), &Client::CreateDeviceGroup, &Client::PatchDeviceGroup,
         &Client::GetDeviceGroups);
    trip(std::make_shared<TavroCohort>(), &Client::CreateCohort, &Client::UpdateCohort, &Client::GetCohorts);
    trip(std::make_shared<TavroSubcohort>(), &Client::CreateSubcohort, &Client::PatchSubcohort, &Client::GetSubcohorts);
    trip(std::make_shared<TavroTrigger>(), &Client::CreateTrigger, &Client::UpdateTrigger, &Client::GetTriggers);
    // The one action found is the gift made above, whose metadata marks it as CRM.
    EXPECT_EQ(OrEmpty(Await(client->GetCRMActions())->Actions).size(), 1u);

    // The tools show only device groups that were made with an API key.
    EXPECT_EQ(Await(client->GetDeviceGroups(ParamsGet{.query = "created_by LIKE '%apiKey%'"}))->Total, 1);
    client->SetMe(me);
    // selfOnly needs the owner given to SetMe just before. Without one the client adds no filter
    // for it.
    EXPECT_EQ(Await(client->GetActions(ParamsGet{.selfOnly = true, .query = "type = 'gift'"}))->Total, 1);
    EXPECT_EQ(Await(ClientOf("staging")->GetActions(ParamsGet()))->Total, 0);
}

TEST_F(AdministrationClientTest, AReleaseNeedsAnApproval) {
    const std::string id = *Create("a")->Id;
    // The order matters, as each state is the step before the next. The jump to "Released" that
    // follows is answered with null, and only the push makes that last step.
    for (const char *state : {"QA", "QAApproved", "PendingRelease"})
        EXPECT_EQ(Await(client->UpdateModificationState(id, state))->Data->State, state);
    EXPECT_EQ(Await(client->UpdateModificationState(id, "Released")), nullptr);
    TavroPendingChanges changes;
    changes.overrideObjects = TavroPendingChanges::PendingObjects();
    changes.roots = TavroPendingChanges::Roots();
    EXPECT_TRUE(Await(client->PushPendingChanges(changes)));
    EXPECT_EQ(Await(client->GetModification({.query = id}))->Data->State, "Released");
    EXPECT_EQ(Await(client->GetFingerprint({.query = "unknown"})), nullptr);
}

TEST_F(AdministrationClientTest, FilesComeBackAsTheyWere) {
    // The line ending is part of the test: the MD5 is taken over the exact bytes, so a changed
    // \r\n would show.
    WriteFile(folder / "l1.json", "{\"a\": 1}\r\n");
    // The target ends with a slash and the file's name is put after it, which gives "a/l1.json".
    const auto asset = Await(client->Upload("FS", folder / "l1.json", "a/"));
    ASSERT_TRUE(asset);
    EXPECT_EQ(asset->Data->Path, "a/l1.json");
    EXPECT_EQ(asset->Data->Md5, ToHex(Md5("{\"a\": 1}\r\n")));
    EXPECT_EQ(OrEmpty(Await(client->List("FS", "a"))->Data).size(), 1u);
    EXPECT_TRUE(Await(client->Search("FS", "l1")).Has("a/l1.json"));
}

// Whatever happens to one request of many, the others do their work, and every future ends.
TEST_F(AdministrationClientTest, ABatchSurvivesWhatHappensToOneOfIt) {
    const std::pair<Fault, std::string> faults[] = {
        {Fault::Status(500), "made refused made "},
        {Fault::Silent(), "made failed made "},
        {Fault::Lost(), "made failed made "},
        {Fault::Slow(TimeSpan::FromSeconds(3)), "made made made "},
    };
    for (const auto &[fault, expected] : faults) {
        // The fault meets the second request of the three, which is why only the middle word of
        // the expected results changes.
        backend.AddFault("POST /administration", fault, 1, 1);
        std::vector<ResourceFuture<TavroModification>> batch;
        // The whole batch is under way before the first result is awaited, so a fault could
        // disturb its neighbours if they shared anything.
        for (const char *name : {"a", "b", "c"})
            batch.push_back(client->CreateModification(TavroModification::Create("tarrowby", name, "Setup")));
        std::string results;
        for (const auto &made : batch) {
            try {
                // A null result is a refusal by the service, while an exception means that no
                // usable answer came.
                results += Await(made) ? "made " : "refused ";
            } catch (const Error &) {
                results += "failed ";
            }
        }
        EXPECT_EQ(results, expected);
    }
    // An answer that is lost doesn't undo what was done.
    EXPECT_EQ(NamesOf("name IN ('b')"), "b b ");
    // The records of all four rounds add up, oldest first. Round one left a and c, as its b was
    // refused, and the third place goes to the a of round two.
    EXPECT_EQ(NamesOf("", 3), "a c a ");
}

}
}
