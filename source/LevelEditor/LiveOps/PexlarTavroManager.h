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

// The result of an operation. The future itself never fails.
using ResultFuture = FuturePtr<PexlarError>;
// Receives lines of text for the user.
using ProgressCallback = std::function<void(const std::string &line)>;

// Time-outs are in milliseconds. A value below 1 stands for the environment's own time-out.
struct LookupOptions {
    int32_t limit = 500;
    // Whether to return all matches, even if there are more than the limit. The limit then only tells how many the
    // first request asks for.
    bool isComplete = false;
    // Names and ids of resources to leave out.
    std::vector<std::string> blacklist = {};
    // Whether the resulting map has ids as keys. Otherwise it has names, and only contains the first of several
    // resources with the same name.
    bool useIdAsKey = false;
    int32_t timeoutMs = -1;
};
struct SearchOptions {
    std::string columnName = "name";
    bool useIdAsKey = false;
    int32_t timeoutMs = -1;
    // How many texts one request looks up.
    int32_t chunkSize = 150;
};

// The resources of several kinds, by the names of their classes.
using ResourcesByKind = Tavro::OrderedMap<ResourceMap>;
struct WrittenResource {
    // The resource as the service has it now.
    TavroResourcePtr resource;
    ResourceOp op;
};
struct FingerprintContent {
    // Null if the service doesn't know the fingerprint.
    std::shared_ptr<const TavroFingerprint> fingerprint;
    // The fingerprint's resources by id, as far as the GetFingerprintMode asks for them.
    ResourceMap resources;
};

// All tools reach the administration of the live configuration through this class. Each works on the environment,
// staging or production, that its settings name:
//
//     PexlarTavroManager::For(settings.tavroEnvironment)->GetResources<TavroModification>("state = 'QA'")
//         ->Then([](const PexlarError &result) {
//             if (const auto *mods = result.data.Unbox<ResourceMap>())
//                 ...
//         });
//
// A result's data is the boxed payload, which each operation's comment describes, or a text after a failure.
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
    // The text in CreatedBy by which the tools know their own device groups. Groups that people made in the console are
    // left alone.
    static constexpr std::string_view apiCreatedDeviceGroupSignature = "apiKey";
    // A device group that is to block all mods or A/B tests blocks those in these states, except for the ones that it
    // activates.
    static constexpr std::string_view BLOCK_ALL_QUERY = "state = 'Released' OR state = 'PendingHotfix'";
    // Modifications and A/B tests in these states can't be activated for a device group.
    static constexpr std::string_view INVALID_ACTIVATION_STATES[]{TavroResourceStates::SETUP,
                                                                  TavroResourceStates::REMOVED};

    // The identifier of a device or player in a device group.
    struct DeviceIdentifier {
        using IdentifierType = TavroDeviceGroup::IdentifierType;

        std::string identifier;
        IdentifierType type = IdentifierType::Ostrel;

        // Whether the identifier is valid. If it isn't, the result gets the reason.
        bool IsValid(PexlarError *result = nullptr) const;
        std::string ToString() const;
        // Returns the query for device groups with this identifier, such as "'7' = ANY(player_ids)".
        std::string ToQueryAnyString() const;
    };

    // What the last UpdateDeviceGroupMarkings did. The sets hold the names of modifications and A/B tests.
    struct DeviceGroupUpdateArtifacts {
        std::shared_ptr<TavroDeviceGroup> deviceGroup;
        // The names of what was activated for the device group. Once it is known which of them have reached the device,
        // only those remain.
        std::set<std::string> modsAllowed;
        std::set<std::string> abTestsAllowed;
        std::set<std::string> modsBlocked;
        std::set<std::string> abTestsBlocked;
        std::set<std::string> modsNotInFingerprint;
        std::set<std::string> abTestsNotInFingerprint;
        std::shared_ptr<const TavroFingerprint> fingerprint;
        // The hash of the last marking, so that the same one isn't sent twice.
        size_t prevMarkingsHash = 0;

        void Clear();
        // Lets the same modifications and A/B tests be sent again, such as to another device group.
        void ClearPrevMarkingsHash() { prevMarkingsHash = 0; }
    };

    // --- Environments ---

    // Returns the manager of this environment. It works there whatever the current environment is, and prepares the
    // environment if necessary.
    static const std::shared_ptr<PexlarTavroManager> &For(EnvironmentType environment);
    // The manager of the current environment. While there is none, all its requests fail.
    static const std::shared_ptr<PexlarTavroManager> &Instance();

    // Sets the server of the environment. With nullopt, the game's debug configuration names the server; if it names
    // none, the game's own server is used.
    static void SetEndpointInfo(EnvironmentType environment, std::optional<TavroEndpointInfo> endpointInfo);
    static std::optional<TavroEndpointInfo> GetEndpointInfo(EnvironmentType environment);

    // Prepares the environments, and makes the first the current one if all of them work. If all were ready before, the
    // environment in use stays the current one. The log level applies to all client libraries.
    static void InitializeService(const std::vector<EnvironmentType> &environments,
                                  std::function<void(bool isReady)> cb = nullptr,
                                  std::optional<Kelvane::CommonSdk::LogLevel> logLevel = std::nullopt);
    static void SetCurrentEnvironment(EnvironmentType environment);

    // Null while the environment isn't prepared.
    std::shared_ptr<ITavroService> CurrentService() const;
    const PexlarConfigMain::TavroEnvironmentInfo *EnvironmentInfo() const;
    std::optional<std::string> GameId() const;
    bool IsTavroServiceInitialized(PexlarError *result = nullptr) const;

    // The executor that runs the callbacks of all results. It also works without a game, and outlives a restart of the
    // game.
    static Kelvane::CommonSdk::IExecutor &Executor();
    // Creates the executor. Called before a game starts.
    static void CacheExecutor() { Executor(); }

    static DeviceIdentifier GetDeviceIdentifier();
    // The resource's page in the service's console; empty where there is none.
    std::string GetResourceURL(const TavroResource *resource) const;

    // --- Resources ---
    //
    // Lookups fail as a whole when any of their requests does: what seems to be missing might be there.

    // The payload is a ResourceMap of all resources of one kind that match the filter.
    template <typename Kind>
    ResultFuture GetResources(const std::string &queryStr, const LookupOptions &options = {}) {
        return GetResources(ResourceKind::Of<Kind>(), queryStr, options);
    }
    ResultFuture GetResources(const ResourceKind &kind, const std::string &queryStr, const LookupOptions &options = {});
    // Finds the resources of one kind that have one of the texts in the column `options.columnName`. The payload is a
    // ResourceMap.
    template <typename Kind>
    ResultFuture FindResources(const std::vector<std::string> &searchIds, const SearchOptions &options = {}) {
        return FindResources(ResourceKind::Of<Kind>(), searchIds, options);
    }
    ResultFuture FindResources(const ResourceKind &kind, const std::vector<std::string> &searchIds,
                               const SearchOptions &options = {});
    // Finds resources of several kinds. The payload is a ResourceMap if `options.useIdAsKey` is set, and otherwise
    // ResourcesByKind.
    ResultFuture GetAllResources(const std::string &queryStr, TavroResourceTypeFlags typeFlags,
                                 const LookupOptions &options = {});
    ResultFuture FindAllResources(const std::vector<std::string> &searchIds,
                                  TavroResourceTypeFlags typeFlags = TavroResourceTypeFlags::All,
                                  const SearchOptions &options = {});
    // Like GetResources, but error texts don't begin with "GetResources: ".
    ResultFuture CollectResources(const ResourceKind &kind, const std::string &queryStr, const LookupOptions &options);

    // The result's payload is a WrittenResource. Works for actions, modifications, A/B tests and triggers.
    ResultFuture DoResourceOp(ResourceOp op, const TavroResourcePtr &resource, int32_t timeoutMs = -1);
    // The payload is the deleted TavroResource. Works for actions, modifications and A/B tests.
    ResultFuture DeleteResource(const TavroResourcePtr &resource, int32_t timeoutMs = -1);
    // Gives a modification or A/B test one of the TavroResourceStates. The result's payload is the TavroResource.
    ResultFuture UpdateResourceState(const TavroResourcePtr &resource, const std::string &newState,
                                     int32_t timeoutMs = -1);
    // The payload is a Tavro::TavroPendingChangesResponse.
    ResultFuture PushPendingChanges(Tavro::Shared<Tavro::TavroPendingChanges::Roots> roots, int32_t timeoutMs = -1);

    // --- Device groups ---
    //
    // Without an identifier, these operations are for this device.

    // The payload is the TavroDeviceGroup. If no group matches, that is no error, and the payload is a text.
    ResultFuture GetDeviceGroup(const std::string &groupName, int32_t timeoutMs = -1);
    ResultFuture GetDeviceGroup(const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                int32_t timeoutMs = -1);
    ResultFuture GetDeviceGroupWithQuery(const std::string &query, const std::string &context, int32_t timeoutMs = -1);
    // The payload is a std::vector<std::shared_ptr<TavroDeviceGroup>> sorted by name, or a text if there are none.
    ResultFuture GetAPIDeviceGroups(int32_t maxCount = 100, int32_t timeoutMs = -1);
    // Adds the identifier to the group, and creates the group if there is none of that name. The payload is the
    // TavroDeviceGroup.
    ResultFuture CreateDeviceGroup(const std::string &groupName,
                                   const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                   int32_t timeoutMs = -1);
    // The result's payload is the TavroDeviceGroup after the removal.
    ResultFuture RemoveIdentifierFromDeviceGroup(const std::string &groupName,
                                                 const std::optional<DeviceIdentifier> &identifier = std::nullopt,
                                                 int32_t timeoutMs = -1);

    // --- Markings of device groups ---

    // Activates the marking's modifications and A/B tests in the group, and blocks all others if the marking says so.
    // Then waits for the running game to get the change, unless skipFinalSync is true. Only one update may run at a
    // time. The result's payload is a text for the user.
    ResultFuture UpdateDeviceGroupMarkings(const PexlarDeviceGroupMarking &deviceGroupMarking,
                                           const std::string &deviceGroupName, bool skipFinalSync = false,
                                           const ProgressCallback &progressCb = nullptr, int32_t timeoutMs = -1);
    const DeviceGroupUpdateArtifacts &deviceGroupUpdateArtifacts() const { return artifacts; }
    DeviceGroupUpdateArtifacts &deviceGroupUpdateArtifacts() { return artifacts; }
    // Makes the running game poll for a new configuration until one comes or the attempts run out. Then checks which
    // modifications and A/B tests of deviceGroup have reached it, unless deviceGroup is null. The future never fails.
    FuturePtr<bool> TriggerConfigFingerprintUpdate(const std::shared_ptr<gs::Client> &client,
                                                   const ProgressCallback &progressCb,
                                                   const std::shared_ptr<TavroDeviceGroup> &deviceGroup);
    static FuturePtr<gs::configuration::ClientPollConfigResult> DoConfigPoll(const std::shared_ptr<gs::Client> &client);
    FuturePtr<bool> DoFingerprintValidation2(const std::shared_ptr<gs::Client> &client,
                                             const std::shared_ptr<TavroDeviceGroup> &deviceGroup, float wait);
    // The payload is a FingerprintContent, even after a failure.
    ResultFuture GetFingerprint(const std::string &fingerprint, GetFingerprintMode mode = GetFingerprintMode::Default,
                                int32_t timeoutMs = -1);

    static void Describe(TypeDescription<PexlarTavroManager> type);

private:
    class MarkingUpdate;
    class FingerprintPolling;

    // Whether the environment's key has been checked.
    static bool IsReady(EnvironmentType environment);
    // Makes the environment's client, and checks its key. The future tells whether the key is good, and fails if no
    // answer comes.
    static FuturePtr<bool> Prepare(EnvironmentType environment);

    static ResultFuture Completed(PexlarError result);
    static ResultFuture Failed(std::string_view message,
                               PexlarError::ErrorType type = PexlarError::ErrorType::Exception);
    using Send = std::function<ResultFuture(ITavroService &service)>;
    // Calls the function with the service once that is ready. If no answer comes, the error names the subject.
    ResultFuture Request(Send send) { return Request("", std::move(send)); }
    ResultFuture Request(const std::string &subject, Send send);
    // Returns all results, in the order of the futures. Doesn't keep the futures alive while it waits for them.
    static FuturePtr<std::vector<PexlarError>> ResultsOf(const std::vector<ResultFuture> &futures);
    // Once all results are there, the function puts their payloads together. If any of them has failed, the result is
    // the first failure.
    static ResultFuture Joined(const std::vector<ResultFuture> &futures,
                               std::function<Value(const std::vector<Value> &)> merge);
    // Calls `lookup` with a query for each chunk of searchIds, and merges the results.
    static ResultFuture InChunks(const std::vector<std::string> &searchIds, const SearchOptions &options,
                                 const std::function<ResultFuture(const std::string &, const LookupOptions &)> &lookup,
                                 std::function<Value(const std::vector<Value> &)> merge);
    // Sends a new or changed group to the service. The result's payload is the group that the service sends back.
    ResultFuture SendDeviceGroup(bool isNew, const std::shared_ptr<TavroDeviceGroup> &group, int32_t timeoutMs,
                                 const std::string &failure, const std::string &hintWhenRefused);

    std::optional<EnvironmentType> environment;
    DeviceGroupUpdateArtifacts artifacts;
};

}
