/*
 * Drives the compliance service against a test backend: the age gate, the permissions that follow
 * from it, opt-outs, the privacy policy and the takeover of records left by older libraries. A
 * test prepares files, content or backend faults, launches the client and then asks the service.
 * Launching again within a test shows what was really stored, since the new service has to read it
 * back. Country and platform age come from one shared object that tests alter as they go.
 */
#include "AuthSdk/AccountFixture.h"

#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Http/HttpServiceException.h"
#include "CommonSdk/Platform/CountryCodeProvider.h"
#include "ComplianceSdk/ComplianceInjector.h"
#include "ComplianceSdk/ComplianceService.h"
#include "Foundation/Json.h"
#include "StandIns/Backend/Compliance/Compliance.h"

using StandIns::Fault;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Kelvane::ComplianceSdk {

namespace {

// Plays both the country lookup and the platform's age source. It answers with what its fields
// hold at the moment of the call, and the same object serves each launch of a test.
struct Surroundings : CommonSdk::ICountryCodeProvider, IPlatformAgeProvider {
    std::string CountryCode() override { return country; }
    FuturePtr<AgeClass> GetAgeClass() override {
        // The future needs the client's executor, so the client has to be started before this is
        // called. It is kept so that a test can answer it later; a further call replaces it, which
        // leaves only the latest within reach.
        platform = CommonSdk::CommonInjector::Create()->Executor().Value()->CreateSettableFuture<AgeClass>();
        if (!isSilent)
            platform->SetValue(platformClass);
        return platform;
    }

    std::string country = "US";
    // With this default the platform has nothing to say, and the age gate decides alone.
    AgeClass platformClass = AgeClass::UnknownAge;
    bool isSilent = false;
    CommonSdk::SettableFuturePtr<AgeClass> platform;
};

class ComplianceTest : public AccountTest {
protected:
    // Starts the client as the game does, with the files of the last run.
    void Launch() {
        Start();
        CommonSdk::InjectorScope::GetInjector<ComplianceInjector>(nullptr, [this] {
            const auto injector = std::make_shared<ComplianceInjector>(nullptr, nullptr);
            // Both providers have to be in place before the service is requested below. The
            // lambdas hold the fixture by its plain pointer, so they must not be called once it is
            // gone.
            injector->PlatformAgeRangeProvider = [this] { return around; };
            // The holders are handed out as const, hence the cast to replace one of them.
            const_cast<CommonSdk::CommonHolders &>(injector->Holders()).countryCodeProvider = [this] { return around; };
            return injector;
        });
        compliance = ComplianceService::Service();
    }
    void LaunchAnew() {
        // Only the state file goes: former records and what the backend knows stay. A missing file
        // is no error here, so this also works before anything was stored.
        std::filesystem::remove(StateFile());
        Launch();
    }
    static std::filesystem::path DataPath() { return CommonSdk::CommonSettings().applicationDataPath; }
    static std::filesystem::path StateFile() { return DataPath() / "Kelvane.ComplianceSdk/compliance.json"; }
    // Replaces the content document that holds the permission and age tables. Tests call it before
    // they launch or initialise whatever reads these.
    static void UseContent(std::string_view json) {
        CommonSdk::KelvanePrefs::UseDocument(Json::Parse(json).AsDictionary());
    }
    AgeClass Class() { return compliance->ComplianceState()->AgeClass(); }
    bool May(PermissionName name) { return compliance->ComplianceState()->UnderAgePermission(name); }

    const std::shared_ptr<Surroundings> around = std::make_shared<Surroundings>();
    std::shared_ptr<IComplianceService> compliance;
};

}

TEST_F(ComplianceTest, AnAgeGivesTheClassOfItsCountryAndIsAskedOnce) {
    using enum AgeClass;
    // The limits depend on the country: 18 is an adult in the US but a teen in KR. Age 0 counts as
    // no answer, so the class stays unknown and the question returns. In NZ nobody is asked, and
    // even age 5 leaves the class unknown, with both permissions granted.
    const struct {
        const char *country;
        int32_t age;
        AgeClass expected;
        bool isAskedBefore, isAskedAfter, hasTeams, hasFriends;
    } cases[] = {
        {"US", 18, Adult, true, false, true, true},      {"US", 17, Teen, true, false, true, false},
        {"US", 13, Teen, true, false, true, false},      {"US", 12, Child, true, false, false, false},
        {"KR", 18, Teen, true, false, true, false},      {"US", 0, UnknownAge, true, true, true, true},
        {"NZ", 5, UnknownAge, false, false, true, true},
    };
    for (const auto &row : cases) {
        SCOPED_TRACE(Format("{0} {1}", row.country, row.age));
        around->country = row.country;
        // Each row has to start without a state, or the answer of the row before would keep the
        // gate closed.
        LaunchAnew();
        EXPECT_EQ(Await(compliance->ShowAgeGate()), row.isAskedBefore);
        compliance->SetAge(row.age);
        // This launch keeps the state file, so the second look at the gate depends on what SetAge
        // stored.
        Launch();
        EXPECT_EQ(Await(compliance->ShowAgeGate()), row.isAskedAfter);
        EXPECT_EQ(Class(), row.expected);
        EXPECT_EQ(May(PermissionName::ClubsTeams), row.hasTeams);
        EXPECT_EQ(May(PermissionName::SocialNetworks), row.hasFriends);
    }
}

TEST_F(ComplianceTest, WhoIsWhereNobodyIsAskedGetsInAndIsAskedAtHome) {
    LaunchAnew();
    EXPECT_TRUE(Await(compliance->ShowAgeGate()));
    bool isAnswered = false;
    compliance->OnAgeGateSelected.Add([&](const StatePtr &) { isAnswered = true; });
    // The country changes while the question is still open. The answer must raise the event all
    // the same, since whoever shows the question waits for it.
    around->country = "NZ";
    compliance->SetAge(12);
    EXPECT_TRUE(isAnswered) << "the question is on the screen";
    Launch();
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
    // The 12 given abroad doesn't count as an answer at home, so the question comes up again.
    around->country = "US";
    Launch();
    EXPECT_TRUE(Await(compliance->ShowAgeGate()));
}

TEST_F(ComplianceTest, WhoHasAnsweredOnAFullDiskIsNotAskedAgainOnceThereIsRoom) {
    LaunchAnew();
    // A directory that isn't empty, in the place of the state file, makes writing fail as a full
    // disk would.
    std::filesystem::create_directories(StateFile() / "in the way");
    compliance->SetAge(40);
    Step(2, TimeSpan::FromSeconds(20));
    std::filesystem::remove_all(StateFile());
    // No second SetAge follows, so the service itself has to store the pending answer in this
    // time. The launch after it finds the answer only if that happened.
    Step(2, TimeSpan::FromSeconds(20));
    Launch();
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
}

TEST_F(ComplianceTest, ThePlatformOnlyMakesAPlayerYoungerAndAResetAsksAgain) {
    around->platformClass = AgeClass::Adult;
    Launch();
    std::vector<AgeClass> selected;
    compliance->OnAgeGateSelected.Add([&](const StatePtr &state) { selected.push_back(state->AgeClass()); });
    // The platform's Adult settles the gate without a question and raises the first event.
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
    compliance->SetAge(40);
    compliance->SetAge(15);
    // The platform still says Adult while the player is now a Teen. That would make the player
    // older, so it changes nothing and adds no entry to the list.
    Await(compliance->ShowAgeGate());
    around->platformClass = AgeClass::Child;
    Await(compliance->ShowAgeGate());
    EXPECT_THAT(selected, ElementsAre(AgeClass::Adult, AgeClass::Adult, AgeClass::Teen, AgeClass::Child));
    // This is the class from before the last change, Teen to Child, and not the first one ever
    // held.
    EXPECT_EQ(compliance->ComplianceState()->PreviousAgeClass(), AgeClass::Teen);

    // The platform has to fall silent on age first, as its Child would otherwise settle the gate
    // again and nothing would be asked.
    around->platformClass = AgeClass::UnknownAge;
    compliance->Reset();
    EXPECT_FALSE(std::filesystem::exists(StateFile()));
    EXPECT_TRUE(Await(compliance->ShowAgeGate()));
}

TEST_F(ComplianceTest, ASilentPlatformKeepsNobodyWaitingButIsHeededLater) {
    around->isSilent = true;
    Launch();
    EXPECT_TRUE(Await(compliance->ShowAgeGate()));
    compliance->SetAge(40);
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
    // Answers the future of the latest call, after the gate was already settled by age 40. The
    // steps that follow let the late answer reach the state, where Child prevails over Adult.
    around->platform->SetValue(AgeClass::Child);
    Step(2);
    EXPECT_EQ(Class(), AgeClass::Child);
}

TEST_F(ComplianceTest, WithoutItsTablesEverybodyIsAChildAndNothingIsPermitted) {
    UseContent("{}");
    Launch();
    EXPECT_THAT(TakeComplaints(), Contains("Error: Age Gate Permissions missing an entry for ShowCmp"));
    EXPECT_FALSE(May(PermissionName::Chat));
    // Without an age table even 99 gives the most restricted class.
    EXPECT_EQ(compliance->SetAge(99)->AgeClass(), AgeClass::Child);

    // The region without countries applies where no other names the country. The US has its own
    // adult limit of 21, so 20 is a Teen there, though it would be an Adult under the general 18.
    UseContent(R"({"permissions": {"Chat": {"AgeGate": {"Teen": 0, "Child": "Permitted"}}},
                   "age-map": {"regions": [{"adult": 18, "teen": 13}, {"countries": ["US"], "adult": 21}]}})");
    Launch();
    EXPECT_EQ(compliance->SetAge(20)->AgeClass(), AgeClass::Teen);
    EXPECT_TRUE(May(PermissionName::Chat)) << "What a child may, a teen may";

    // Two regions without countries, or one country in two regions, leave the choice open, so the
    // mapper refuses such tables when it is initialised.
    for (const char *regions : {R"([{}, {"countries": []}])", R"([{"countries": ["US"]}, {"countries": ["US"]}])"}) {
        UseContent(std::string(R"({"age-map": {"regions": )") + regions + "}}");
        EXPECT_THROW(HostsideAgeMapper().Init(), FormatError) << regions;
    }
}

TEST_F(ComplianceTest, AnOptOutHoldsAtOnceAndIsStoredWhenTheBackendHasIt) {
    constexpr PermissionName adverts = PermissionName::BehavioralMarketingAdvertising;
    // Reads the service member at each call, so after another launch it uses the new service.
    const auto optOut = [&] {
        return compliance->SetComplianceStatus(ComplianceOption::DataSharing, ComplianceStatus::OptOut);
    };
    Launch();
    // A 202 is not taken as done: the future fails although the status is not an error in HTTP
    // terms.
    backend.AddFault("/options", Fault::Scripted(StandIns::Answer::OfJson(Dictionary(), 202)));
    const FuturePtr<StatePtr> refused = optOut();
    // Checked before the answer is awaited, as the opt-out applies from the call on. The refusal
    // below then brings the former choice back.
    EXPECT_FALSE(May(adverts));
    EXPECT_TRUE(May(PermissionName::Chat));
    EXPECT_THROW(Await(refused), CommonSdk::HttpServiceException);
    EXPECT_TRUE(May(adverts)) << "the former choice holds";

    // Shows that the refused choice did not reach the disk either.
    Launch();
    EXPECT_TRUE(May(adverts));
    compliance->SetIdentifier(IdentifierType::PlayerId, "p1");
    // An identifier with this value is left out of the request, so the body below lists the player
    // id alone.
    compliance->SetIdentifier(IdentifierType::AndroidId, std::string(ComplianceService::INVALID_UUID));
    Await(optOut());
    EXPECT_EQ(
        backend.Requests("/compliance/v1/options/idType/Ostrel/id/").back().body,
        R"({"identifiers":[{"idType":"PlayerId","value":"p1"}],"gameName":"tarrowby","options":{"DataSharing":false}})");
    Launch();
    EXPECT_FALSE(May(adverts));

    // The stored choice is gone with the file, so the refresh has to bring the opt-out back from
    // the backend.
    LaunchAnew();
    Await(compliance->RefreshComplianceStatus());
    EXPECT_FALSE(May(adverts));

    compliance->SetIdentifier(IdentifierType::Ostrel, "");
    // Here the call itself throws, before there is a future. Failures of the backend come through
    // the awaited future instead.
    EXPECT_THROW(compliance->RefreshComplianceStatus(), InvalidOperationError);
}

TEST_F(ComplianceTest, AChangedPolicyHasToBeAcceptedAndOfflineTheStoredStatusHolds) {
    Launch();
    EXPECT_EQ(Await(compliance->GetPrivacyPolicyStatus()), (PrivacyPolicyStatus{true, "1"}));
    backend.Steer<StandIns::Compliance>()->PublishPolicy("2");
    // The version in the status is the accepted one, so it stays at 1 while 2 is waiting.
    EXPECT_EQ(Await(compliance->GetPrivacyPolicyStatus()), (PrivacyPolicyStatus{false, "1"}));
    // Nothing here marks the policy as read explicitly, yet version 2 is accepted after the age is
    // given. The steps let that finish before the backend stops.
    compliance->SetAge(30);
    Step(10);
    backend.Stop();
    Launch();
    EXPECT_EQ(Await(compliance->GetPrivacyPolicyStatus()), (PrivacyPolicyStatus{true, "2"}));
}

TEST_F(ComplianceTest, EveryRequestEndsWhateverTheBackendDoes) {
    for (const Fault &fault :
         {Fault::Slow(TimeSpan::FromSeconds(2)), Fault::Silent(), Fault::Status(500), Fault::Malformed()}) {
        // The fault is set before the launch and for good, so it also meets requests that the
        // start may send.
        backend.AddFault("/compliance", fault, TestBackend::Always);
        Launch();
        // All five are under way together before the first is awaited, so one that fails must not
        // disturb the others.
        const FuturePtr<> failing[] = {
            compliance->RefreshComplianceStatus(),
            compliance->SetComplianceStatus(ComplianceOption::DataSharing, ComplianceStatus::OptIn),
            compliance->GetServerUtcEpochTime(), compliance->GetGeolocationRestrictions(),
            compliance->MarkReadPrivacyPolicy()};
        // The policy status falls back on what is known locally, so unlike the others it doesn't
        // fail with the backend.
        EXPECT_NO_THROW(Await(compliance->GetPrivacyPolicyStatus()));
        // A slow backend still succeeds. The other three faults end in the same exception, a
        // silent one included, so callers need just one handler.
        for (const FuturePtr<> &future : failing) {
            if (fault.kind == Fault::Kind::Slow)
                EXPECT_NO_THROW(Await(future));
            else
                EXPECT_THROW(Await(future), CommonSdk::HttpServiceException);
        }
        backend.ClearFaults();
        // Has to come before the repeated question below, which counts the requests from here on.
        // Only the slow round has fetched anything that could be kept.
        backend.ForgetRequests();
        if (fault.kind == Fault::Kind::Slow) {
            Await(compliance->GetGeolocationRestrictions());
            EXPECT_THAT(backend.Requests("/compliance"), IsEmpty()) << "What was fetched is kept";
        }
    }
}

TEST_F(ComplianceTest, TakesOverWhatFormerLibrariesLeft) {
    const std::filesystem::path coppa = Folders::PersistentData() / "coppa/coppa.json";
    const std::filesystem::path ageGate = DataPath() / "Kelvane.AgeGateSdk/age-state.json";
    // Starts the client without the service, because the storage dictionary needs a running client
    // and the former records must be there before the service looks for them.
    Start();
    const auto dictionaries = CommonSdk::CommonInjector::Create()->StorageDictionaryFactory().Value();
    dictionaries->Create("Kelvane.CoppaSdk.CoppaPersist")->Set("state", R"({"Type": "UnderAge", "CoppaId": "c1"})");
    // A record that can't be read must not stop the takeover of the other one, and it stays on
    // disk, while the dictionary is removed once taken over.
    WriteFile(coppa, "{broken");
    Launch();
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
    EXPECT_EQ(Class(), AgeClass::Child);
    EXPECT_FALSE(dictionaries->Exists("Kelvane.CoppaSdk.CoppaPersist"));
    EXPECT_TRUE(std::filesystem::exists(coppa));

    WriteFile(coppa, R"({"Type": 1})");
    WriteFile(ageGate, R"({"AgeClass": 2, "Action": 2, "PendingClassAge": 1, "ComplianceStatus": {"DataSharing": 0}})");
    Launch();
    EXPECT_FALSE(std::filesystem::exists(coppa) || std::filesystem::exists(ageGate));
    // The age gate record wins over the coppa one and replaces the state of the first launch, so
    // c1 is gone. Its numbers are stored as names: class 2 becomes Teen and pending class 1
    // becomes Adult. The whole text is compared, so the order of keys and the nulls count.
    EXPECT_EQ(
        ReadFile(StateFile()),
        R"({"ComplianceStatus":{"DataSharing":"Restricted"},"PendingClassAge":"Adult","CountryCode":null,)"
        R"("Timestamp":null,"Action":"UpdateAge","AgeClass":"Teen","PreviousAgeClass":"UnknownAge","DeviceId":null,)"
        R"("CoppaId":null,"PrivacyPolicyStatus":{"privacyPolicyAccepted":false,"acceptedPrivacyPolicyVersion":null}})");
    EXPECT_FALSE(Await(compliance->ShowAgeGate()));
    // The record carried an unfinished UpdateAge, which the gate carries out: the stored Teen
    // becomes the pending Adult without a question.
    EXPECT_EQ(Class(), AgeClass::Adult);
}

TEST_F(ComplianceTest, AFormerRecordStaysUntilItIsStoredAndADamagedStateAsksAgain) {
    const std::filesystem::path coppa = Folders::PersistentData() / "coppa/coppa.json";
    WriteFile(coppa, R"({"Type": 1})");
    // A plain file where the state's folder belongs keeps the taken over state from being stored.
    WriteFile(StateFile().parent_path(), "in the way");
    Launch();
    // The removal is true only if the file was still there, so it proves that the former record
    // was kept, and clears it away for the next part.
    EXPECT_TRUE(std::filesystem::remove(coppa));
    std::filesystem::remove(StateFile().parent_path());

    // One text breaks off in the middle, the other is valid JSON without an object. Both have to
    // lead to a complaint and a fresh question, not to a failed launch.
    for (const char *damaged : {"{\"AgeCl", "null"}) {
        WriteFile(StateFile(), damaged);
        Launch();
        EXPECT_THAT(TakeComplaints(), Contains(HasSubstr("Could not retreive compliance state")));
        EXPECT_TRUE(Await(compliance->ShowAgeGate()));
    }
}

}
