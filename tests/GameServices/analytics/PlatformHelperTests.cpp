/*
 * Checks which user ids the helper of each platform reports, which of them survive in storage, and
 * what a purchase sends to the server. The fixture gives the helpers a device, state, client
 * information, network and storage with known answers, and the factory picks the helper by the
 * device's platform. The network fails each request and keeps its form, so the tests read what was
 * sent instead of what a server made of it. One storage entry is shared by the helpers of a test,
 * which lets a later helper recover what an earlier one saved.
 */
#include "Foundation/Bytes.h"
#include "Foundation/Json.h"
#include "GameServices/APIError.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/analytics/PlatformHelper.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/net/OfflineNetwork.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/services/ClientInformation.h"
#include "GameServices/state/NullStateManager.h"
#include "GameServices/system/NullSystemServices.h"
#include "Hostside/StageFixture.h"

namespace gs::analytics {
namespace {

using system::Platform;
using testing::ElementsAre;

// The using declarations make these members public here, so that a test can change the device
// between two helpers.
struct KnownDevice : system::DeviceInfo {
    KnownDevice() {
        deviceFamily = "family";
        deviceModel = "model";
        osVersion = "os";
        macAddress = "mac";
        vendorIdentifier = "";
    }
    using DeviceInfo::platform;
    using DeviceInfo::SetAdvertisingIdentifier;
    using DeviceInfo::vendorIdentifier;
};
struct KnownSystem : system::NullSystemServices {
    system::DeviceInfo &DeviceInfo() override { return device; }
    KnownDevice device;
};
struct KnownState : state::NullStateManager {
    OptionalText SocialId() const override { return socialId; }
    OptionalText socialId = "fb77";
};
struct KnownInformation : services::ClientInformation {
    using ClientInformation::GetIdentifier;
    void SetIdentifier(std::string_view, const Value &) override {}
    // Builds the answer from the name, so an expected value such as "my userId" shows which
    // identifier was asked for.
    Value GetIdentifier(std::string_view name) const override { return "my " + std::string(name); }
    Dictionary GetMap() const override { return {}; }
};
// Fails each request, and remembers the form in its body.
struct ListeningNetwork : net::OfflineNetwork {
    void Load(net::NetworkRequest request) override {
        forms.push_back(*request.RawBodyString);
        OfflineNetwork::Load(std::move(request));
    }
    std::vector<std::string> forms;
};
// Has room for one entry, whoever registers. The key plays no part, so a helper of another
// platform is given the same data.
struct OneEntry : persist::Persistence {
    struct Handle : persist::PersistenceHandle {
        explicit Handle(OneEntry &entry, persist::Persistable &source) : entry(entry), source(source) {}
        bool Ok() const override { return true; }
        const std::string &Key() const override { return key; }
        // Saves at once and does not call back. The next object that registers therefore finds the
        // data without a flush.
        void Persist(const Callback &) override { entry.data = source.Persist(key); }
        void Unregister() override {}
        OneEntry &entry;
        persist::Persistable &source;
        std::string key;
    };
    std::shared_ptr<persist::PersistenceHandle> Register(persist::Persistable &source,
                                                         const std::optional<std::string> &) override {
        name = Type::OfObject(source).FullName();
        // Recovers during the registration, so the helper has its saved ids before it gets its
        // handle. A null entry means that nothing was saved yet.
        if (data)
            source.Recover(name, 0, data);
        return std::make_shared<Handle>(*this, source);
    }
    void Flush(const std::string &) override {}
    void Flush(persist::Persistable &) override {}
    void Commit() override {}
    bool IsSupported() const override { return true; }
    std::string name;
    Dictionary data = nullptr;
};

struct PlatformHelperTest : StageTest {
    // Every call adds an environment of its own. Adding to the end of a deque leaves references to
    // its elements valid, so helpers made earlier can go on using theirs.
    std::unique_ptr<PlatformHelper> Make(Platform platform, const Dictionary &startup = {}) {
        environments.emplace_back().Init(startup);
        sys.device.platform = platform;
        return PlatformHelperFactory::CreatePlatformHelper(environments.back(), sys, state, network, info, persistence);
    }
    // Posts a purchase, and returns the form that was sent.
    std::string Posted(PlatformHelper &helper, const OptionalText &response) {
        // The callback must hear false because the network refuses the request. The result is the
        // last form, which is the repeated one where a helper tries again, so the caller must
        // expect at least one request.
        MTXTrackingData record("coins");
        record.ResponseCode = response;
        helper.RecordTransaction(1, record, [this](bool isConfirmed) { EXPECT_FALSE(isConfirmed); });
        return network.forms.back();
    }

    std::deque<environment::DefaultEnvironment> environments;
    KnownSystem sys;
    KnownState state;
    ListeningNetwork network;
    KnownInformation info;
    OneEntry persistence;
};

TEST_F(PlatformHelperTest, EachPlatformKnowsItsUser) {
    // The web helper takes its id from this startup data, where "fb5" gives 5. The phones take
    // theirs from the state, where "fb77" gives 77.
    const Dictionary startup{{"socialId", "fb5"}, {"oldSocialId", "kv4"}};
    const std::tuple<Platform, const char *, const char *, const char *> cases[]{
        {Platform::Android, "Android",
         R"({"androidId":"my userId","macAddress":"mac","advertiser_id":"","facebookId":"77"})", "my userId"},
        {Platform::iOS, "iOS", R"({"idfv":"vendor","facebookId":"77"})", "vendor"},
        {Platform::StandaloneWindows, "Windows", R"({"macAddress":"mac","userId":"my userId"})", "my userId"},
        {Platform::StandaloneOSX, "OSX", R"({"macAddress":"mac","userId":"my userId"})", "my userId"},
        {Platform::StandaloneLinux, "Linux", R"({"macAddress":"mac","userId":"my userId"})", "my userId"},
        {Platform::Web, "my platformName", R"({"facebookId":"5"})", "5"}};
    sys.device.vendorIdentifier = "vendor";
    for (const auto &[platform, name, ids, user] : cases) {
        // Without this, a helper would recover the id that the previous platform had saved.
        persistence.data = nullptr;
        const auto helper = Make(platform, startup);
        EXPECT_EQ(helper->GetPlatformName(), name);
        EXPECT_EQ(Json::Stringify(helper->GetAllUserId()), ids);
        EXPECT_EQ(helper->GetRealUserId(), user);
    }
    EXPECT_THROW(Make(Platform::Undefined), APIError);
    // On the web the user comes from the startup data, so a start without a social id fails.
    EXPECT_ANY_THROW(Make(Platform::Web));
}

TEST_F(PlatformHelperTest, TheFirstIdStays) {
    // An id that does not begin with "fb" is not reported as a Facebook id.
    state.socialId = "kv77";
    auto helper = Make(Platform::Android);
    EXPECT_FALSE(helper->GetAllUserId().Has("facebookId"));
    EXPECT_EQ(helper->GetRealUserId(), "my userId");
    EXPECT_EQ(persistence.name, "gs.analytics.AndroidPlatformHelper");
    // The advertising id arrives after the helper was made. From then on GetUserId reports it,
    // while GetRealUserId stays with the id that was found first.
    sys.device.SetAdvertisingIdentifier("advert");
    EXPECT_EQ(helper->GetUserId(), "advert");
    // The new helper starts from the entry that its predecessor saved, and must report the same
    // two ids.
    helper = Make(Platform::Android);
    EXPECT_EQ(helper->GetUserId(), "advert");
    EXPECT_EQ(helper->GetRealUserId(), "my userId");
    EXPECT_EQ(Make(Platform::iOS)->GetUserId(), "advert");
}

TEST_F(PlatformHelperTest, PurchasesCarryTheUserAndTheReceipt) {
    using testing::EndsWith;
    using testing::HasSubstr;
    using testing::Not;
    EXPECT_THAT(Posted(*Make(Platform::Android), "r"), EndsWith("&iphone_id=my%20userId"));
    EXPECT_EQ(network.forms.size(), 2u) << "once more";
    EXPECT_THAT(Posted(*Make(Platform::StandaloneLinux), "r"), EndsWith("&user_id=my%20userId"));
    EXPECT_THAT(Posted(*Make(Platform::Web, {{"socialId", "fb5"}}), "r"), EndsWith("&iphone_id=5"));
    // Android and Linux each sent their form twice and the web once, which makes five.
    EXPECT_EQ(network.forms.size(), 5u) << "not from the web";

    const auto phone = Make(Platform::iOS);
    // A receipt that decodes to text in braces is sent decoded. One that decodes to something else
    // stays in Base64, and one that is no Base64 at all is sent as it is. All three are escaped
    // for the form.
    for (const auto &[receipt, sent] : {std::pair(ToBase64(" {old}"), "%20%7Bold%7D"),
                                        std::pair(ToBase64("new"), "bmV3"), std::pair(std::string("?"), "%3F")}) {
        const std::string form = Posted(*phone, receipt);
        EXPECT_THAT(form, HasSubstr(std::string("&transaction_data=") + sent + "&"));
        EXPECT_THAT(form, Not(HasSubstr("response=")));
    }
    // Begins after the other purchases, so the one line it takes belongs to the purchase without a
    // receipt. That purchase is still sent.
    RecordedLog log;
    EXPECT_THAT(Posted(*phone, std::nullopt), Not(HasSubstr("transaction_data")));
    EXPECT_THAT(log.Take(), ElementsAre("Response Code is empty"));
}

}
}
