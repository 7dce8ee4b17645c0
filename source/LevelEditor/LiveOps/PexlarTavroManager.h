#pragma once

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Logging/LogInfo.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/LiveOps/PexlarDeviceGroupMarking.h"
#include "LevelEditor/LiveOps/ResourceKinds.h"
#include "LevelEditor/Plugins/PexlarError.h"

#include <set>

namespace gs {
class Client;
namespace configuration {
struct ClientPollConfigResult;
}
}

namespace LevelEditor {

// What came of an operation. The future itself never fails.
using ResultFuture = FuturePtr<PexlarError>;
// Hears lines of text for the user.
using ProgressCallback = std::function<void(const std::string &line)>;

// Time-outs are in milliseconds; less than one stands for that of the environment.
struct LookupOptions {
    int32_t limit = 500;
    // The limit is only what is expected. Where there are more, they come too.
    bool isComplete = false;
    // Names and ids of what is left out.
    std::vector<std::string> blacklist = {};
    // Else the map goes by names, of which only the first resource counts.
    bool useIdAsKey = false;
    int32_t timeoutMs = -1;
};
struct SearchOptions {
    std::string columnName = "name";
    bool useIdAsKey = false;
    int32_t timeoutMs = -1;
    // So many texts are asked for at once.
    int32_t chunkSize = 150;
};

// The resources of several kinds, by the names of their classes.
using ResourcesByKind = Tavro::OrderedMap<ResourceMap>;
struct WrittenResource {
    // As the service has it now.
    TavroResourcePtr resource;
    ResourceOp op;
};
struct FingerprintContent {
    // None where the service doesn't know it.
    std::shared_ptr<const TavroFingerprint> fingerprint;
    // By their ids, as far as they were asked for.
    ResourceMap resources;
};

// The way of all tools to the administration service of the live configuration, which has two environments. A tool
// works on the one that its settings name:
//
//     PexlarTavroManager::For(settings.tavroEnvironment)->GetResources<TavroModification>("state = 'QA'")
//         ->Then([](const PexlarError &result) {
//             if (const auto *mods = result.data.Unbox<ResourceMap>())
//                 ...
//         });
//
// Results have their payload as boxed data, and failures a text. What is told of an operation is its payload.
class PexlarTavroManager final : public std::enable_shared_from_this<PexlarTavroManager> {
public:
    using EnvironmentType = PexlarConfigMain::TavroEnvironmentInfo::EnvironmentType;
    using TavroEndpointInfo = PexlarConfigMain::TavroEndpointInfo;
    using Timings = TavroTimings;
    using ResourceOp = LevelEditor::ResourceOp;
    using TavroResourceTypeFlags = LevelEditor::TavroResourceTypeFlags;
    enum class GetFingerprintMode : int32_t { Default, IncludeModsAndTests, IncludeAll };

    struct TavroResourceStates {
        static constexpr std::string_view SETUP = "Setup";
        static constexpr std::string_view QA = "QA";
        static constexpr std::string_view QA_APPROVED = "QAApproved";
        static constexpr std::string_view PENDING_RELEASED = "PendingRelease";
        static constexpr std::string_view RELEASED = "Released";
        static constexpr std::string_view PENDING_HOTFIX = "PendingHotfix";
        static constexpr std::string_view PENDING_REMOVE = "PendingRemove";
        static constexpr std::string_view REMOVED = "Removed";
        static constexpr std::string_view PENDING_RERELEASE = "PendingRerelease";
    };

    static constexpr std::string_view PEXLAR_DEVICE_GROUP_DESC = "Pexlar created";
    static constexpr std::string_view POLLING_FINGERPRINT_CHANGED_DESC = "Polling fingerprint change";
    // Who makes something with a key is named so. Groups that people made in the console are left alone.
    static constexpr std::string_view apiCreatedDeviceGroupSignature = "apiKey";
    // What a marking blocks that blocks all others.
    static constexpr std::string_view BLOCK_ALL_QUERY = "state = 'Released' OR state = 'PendingHotfix'";
    // What no marking can activate.
    static constexpr std::string_view INVALID_ACTIVATION_STATES[]{TavroResourceStates::SETUP,
                                                                  TavroResourceStates::REMOVED};

    // What stands for a device or player in a device group.
    struct DeviceIdentifier {
        using IdentifierType = TavroDeviceGroup::IdentifierType;

        std::string identifier;
        IdentifierType type = IdentifierType::Ostrel;

        // The result may be none.
        bool IsValid(PexlarError *result = nullptr) const;
        std::string ToString() const;
        // The filter for the groups that it is in.
        std::string ToQueryAnyString() const;
    };

    // What the last marking of a device group did. The sets hold names.
    struct DeviceGroupUpdateArtifacts {
        std::shared_ptr<TavroDeviceGroup> deviceGroup;
        // Of those that were allowed, in the end only what the device has got.
        std::set<std::string> modsAllowed;
        std::set<std::string> abTestsAllowed;
        std::set<std::string> modsBlocked;
        std::set<std::string> abTestsBlocked;
        std::set<std::string> modsNotInFingerprint;
        std::set<std::string> abTestsNotInFingerprint;
        std::shared_ptr<const TavroFingerprint> fingerprint;
        // The same marking isn't sent twice.
        size_t prevMarkingsHash = 0;

        void Clear();
        // For when the device has come into another group.
        void ClearPrevMarkingsHash() { prevMarkingsHash = 0; }
    };

    // --- Environments ---

    // Each manager works in one environment, whatever comes to be the current one, and prepares it where nobody has.
    static const std::shared_ptr<PexlarTavroManager> &For(EnvironmentType environment);
    // That of the current environment. While there is none, all its requests fail.
    static const std::shared_ptr<PexlarTavroManager> &Instance();

    // None stands for what the game's debug configuration says, and else for the game's own servers.
    static void SetEndpointInfo(EnvironmentType environment, std::optional<TavroEndpointInfo> endpointInfo);
    static std::optional<TavroEndpointInfo> GetEndpointInfo(EnvironmentType environment);

    // Makes the clients and checks their keys. If all work, the first environment becomes the current one. Those that
    // are ready stay as they are. The level is that of all client libraries from then on.
    static void InitializeService(const std::vector<EnvironmentType> &environments,
                                  std::function<void(bool isReady)> cb = nullptr,
                                  std::optional<Kelvane::CommonSdk::LogLevel> logLevel = std::nullopt);
    static void SetCurrentEnvironment(EnvironmentType environment);

    // These are none while the environment isn't prepared.
    std::shared_ptr<ITavroService> CurrentService() const;
    const PexlarConfigMain::TavroEnvironmentInfo *EnvironmentInfo() const;
    std::optional<std::string> GameId() const;
    bool IsTavroServiceInitialized(PexlarError *result = nullptr) const;

    // On which all results come. It works without a game too, and outlives a restart of that.
    static Kelvane::CommonSdk::IExecutor &Executor();
    // Makes it now, before a game starts.
    static void CacheExecutor() { Executor(); }

    static DeviceIdentifier GetDeviceIdentifier();
    // The resource's page in the service's console; empty where there is none.
    std::string GetResourceURL(const TavroResource *resource) const;

    // --- Resources ---
    //
    // Lookups fail as a whole when any of their requests does: what seems to be missing might be there.

    // The ResourceMap of those of one kind that match the filter.
    template <typename Kind>
    ResultFuture GetResources(const std::string &queryStr, const LookupOptions &options = {}) {
        return GetResources(ResourceKind::Of<Kind>(), queryStr, options);
    }
    ResultFuture GetResources(const ResourceKind &kind, const std::string &queryStr, const LookupOptions &options = {});
    // The ResourceMap of those of one kind whose column has one of the texts.
    template <typename Kind>
    ResultFuture FindResources(const std::vector<std::string> &searchIds, const SearchOptions &options = {}) {
        return FindResources(ResourceKind::Of<Kind>(), searchIds, options);
    }
    ResultFuture FindResources(const ResourceKind &kind, const std::vector<std::string> &searchIds,
                               const SearchOptions &options = {});
    // The same for several kinds: a ResourceMap by ids, or by names the ResourcesByKind.
    ResultFuture GetAllResources(const std::string &queryStr, TavroResourceTypeFlags typeFlags,
                                 const LookupOptions &options = {});
    ResultFuture FindAllResources(const std::vector<std::string> &searchIds,
                                  TavroResourceTypeFlags typeFlags = TavroResourceTypeFlags::All,
                                  const SearchOptions &options = {});
    // As GetResources, with the plain texts of failures.
    ResultFuture CollectResources(const ResourceKind &kind, const std::string &queryStr, const LookupOptions &options);

    // The WrittenResource. Actions, modifications, A/B tests and triggers can be written.
    ResultFuture DoResourceOp(ResourceOp op, const TavroResourcePtr &resource, int32_t timeoutMs = -1);
    // The deleted TavroResource: an action, a modification or an A/B test.
    ResultFuture DeleteResource(const TavroResourcePtr &resource, int32_t timeoutMs = -1);
    // The TavroResource with one of the TavroResourceStates: a modification or an A/B test.
    ResultFuture UpdateResourceState(const TavroResourcePtr &resource, const std::string &newState,
                                     int32_t timeoutMs = -1);
    // The Tavro::TavroPendingChangesResponse.
    ResultFuture PushPendingChanges(Tavro::Shared<Tavro::TavroPendingChanges::Roots> roots, int32_t timeoutMs = -1);

    // --- Device groups ---
    //
    // Without an identifier they are for this device.

    // The TavroDeviceGroup. Where nobody has made one, a result without an error that has only a text.
    ResultFuture GetDeviceGroup(const std::string &groupName, int32_t timeoutMs = -1);
    ResultFuture GetDeviceGroup(const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                int32_t timeoutMs = -1);
    ResultFuture GetDeviceGroupWithQuery(const std::string &query, const std::string &context, int32_t timeoutMs = -1);
    // A std::vector<std::shared_ptr<TavroDeviceGroup>> by names, or a text where there are none.
    ResultFuture GetAPIDeviceGroups(int32_t maxCount = 100, int32_t timeoutMs = -1);
    // The TavroDeviceGroup, which has the identifier then. It is made where there is none of that name.
    ResultFuture CreateDeviceGroup(const std::string &groupName,
                                   const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                   int32_t timeoutMs = -1);
    // The TavroDeviceGroup without it.
    ResultFuture RemoveIdentifierFromDeviceGroup(const std::string &groupName,
                                                 const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                                 int32_t timeoutMs = -1);

    // --- Markings ---

    // Makes the group's lists of the marking, and unless told otherwise waits until the running game has got the
    // change. Gives a text for the user. One at a time.
    ResultFuture UpdateDeviceGroupMarkings(const PexlarDeviceGroupMarking &deviceGroupMarking,
                                           const std::string &deviceGroupName, bool skipFinalSync = false,
                                           const ProgressCallback &progressCb = nullptr, int32_t timeoutMs = -1);
    const DeviceGroupUpdateArtifacts &deviceGroupUpdateArtifacts() const { return artifacts; }
    DeviceGroupUpdateArtifacts &deviceGroupUpdateArtifacts() { return artifacts; }
    // Has the game ask for its configuration until that changes, and then looks what of the group's markings it has.
    // The future is done when this is over, whatever came of it.
    FuturePtr<bool> TriggerConfigFingerprintUpdate(const std::shared_ptr<gs::Client> &client,
                                                   const ProgressCallback &progressCb,
                                                   const std::shared_ptr<TavroDeviceGroup> &deviceGroup);
    static FuturePtr<gs::configuration::ClientPollConfigResult> DoConfigPoll(const std::shared_ptr<gs::Client> &client);
    FuturePtr<bool> DoFingerprintValidation2(const std::shared_ptr<gs::Client> &client,
                                             const std::shared_ptr<TavroDeviceGroup> &deviceGroup, float wait);
    // The FingerprintContent, also in a failure.
    ResultFuture GetFingerprint(const std::string &fingerprint, GetFingerprintMode mode = GetFingerprintMode::Default,
                                int32_t timeoutMs = -1);

    static void Describe(TypeDescription<PexlarTavroManager> type);

private:
    class MarkingUpdate;
    class FingerprintPolling;

    // Whose key has been checked.
    static bool IsReady(EnvironmentType environment);
    // Tells whether the key is good. It fails when no answer comes.
    static FuturePtr<bool> Prepare(EnvironmentType environment);

    static ResultFuture Completed(PexlarError result);
    static ResultFuture Failed(std::string_view message,
                               PexlarError::ErrorType type = PexlarError::ErrorType::Exception);
    using Send = std::function<ResultFuture(ITavroService &service)>;
    // Calls the function with the service once that is ready. Where no answer comes, the message names the subject.
    ResultFuture Request(Send send) { return Request("", std::move(send)); }
    ResultFuture Request(const std::string &subject, Send send);
    // All results, in the order of the futures, which nobody keeps meanwhile.
    static FuturePtr<std::vector<PexlarError>> ResultsOf(const std::vector<ResultFuture> &futures);
    // Once all results are there, the function puts their payloads together. The first failure counts for all.
    static ResultFuture Joined(const std::vector<ResultFuture> &futures,
                               std::function<Value(const std::vector<Value> &)> merge);
    // One lookup for so many texts, each with its filter.
    static ResultFuture InChunks(const std::vector<std::string> &searchIds, const SearchOptions &options,
                                 const std::function<ResultFuture(const std::string &, const LookupOptions &)> &lookup,
                                 std::function<Value(const std::vector<Value> &)> merge);
    // Sends a changed or a new group, and gives it as the service has it then.
    ResultFuture SendDeviceGroup(bool isNew, const std::shared_ptr<TavroDeviceGroup> &group, int32_t timeoutMs,
                                 const std::string &failure, const std::string &hintWhenRefused);

    std::optional<EnvironmentType> environment;
    DeviceGroupUpdateArtifacts artifacts;
};

}
