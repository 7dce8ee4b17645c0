#pragma once

#include "TavroSdk/Records/ResourceMap.h"
#include "TavroSdk/Records/TavroModification.h"

// The documents of the administration service, apart from the resources of live operations.
namespace Kelvane::TavroSdk {

// Which actions a campaign's trigger fires.
struct TavroTrigger : TavroResourceOf<TavroTrigger> {
    struct SubTrigger {
        struct Types {
            static constexpr std::string_view SEQUENTIAL = "sequential";
            static constexpr std::string_view RANDOM = "random";
            static constexpr std::string_view PERSISTENT = "persistent";
            static constexpr std::string_view WATERFALL = "waterfall";
        };

        struct ActionInfo {
            OptionalText Id;
            std::optional<int32_t> Weight;

            static void Describe(TypeDescription<ActionInfo> type);
        };

        // One of Types.
        OptionalText Type;
        Shared<std::vector<ActionInfo>> Actions;

        static void Describe(TypeDescription<SubTrigger> type);
    };

    struct Platform {
        Shared<std::vector<SubTrigger>> SubTriggers;

        static void Describe(TypeDescription<Platform> type);
    };

    TextList Tags;
    // The id in the campaign system.
    OptionalText CrmId;
    // The keys are the names of the platforms.
    Shared<OrderedMap<Platform>> Platforms;

    static void Describe(TypeDescription<TavroTrigger> type);
};

struct TavroAssets : DataWrapper<std::vector<Response<TavroAsset>>> {
    using DataWrapper::DataWrapper;

    Shared<std::vector<Response<TavroAsset>>> UploadedAssets;

    static void Describe(TypeDescription<TavroAssets> type);
};

// The owner of the client's key.
struct TavroMe {
    OptionalText Name;
    OptionalText Id;
    OptionalText Description;
    TextList Tags;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;
    OptionalText UpdatedBy;

    static void Describe(TypeDescription<TavroMe> type);
};

// The modifications and A/B tests from which a device's configuration was made.
struct TavroFingerprint {
    OptionalText Id;
    // The ids of the modifications that apply to the device.
    TextList Mods;
    // The ids of its A/B tests, each with the variant that the device has.
    Shared<OrderedMap<std::string>> Abtests;
    OptionalText SnapshotUrl;

    // The actions of all its modifications, and of all variants of its tests, as far as the resources have them. An
    // action may come more than once.
    std::vector<std::string> GetAllActionIds(const ResourceMap &resourcesById) const;

    static void Describe(TypeDescription<TavroFingerprint> type);
};

struct CRMAction {
    OptionalText Id;
    OptionalText Name;
    OptionalText Type;

    static void Describe(TypeDescription<CRMAction> type);
};

struct CRMActions {
    Shared<std::vector<CRMAction>> Actions;

    static void Describe(TypeDescription<CRMActions> type);
};

// Which changes are to reach the players.
struct TavroPendingChanges {
    struct PendingObjects {
        TextList modifications = std::vector<std::string>();

        static void Describe(TypeDescription<PendingObjects> type);
    };

    // Which parts of the configuration are sent to the players. Subclasses have a flag for each part, and return their
    // JSON from ToValue.
    struct Roots {
        virtual ~Roots() = default;
        virtual Value ToValue() const { return Dictionary(); }
        static Roots FromValue(const Value &) { return {}; }
    };

    Shared<PendingObjects> overrideObjects;
    Shared<Roots> roots;

    static void Describe(TypeDescription<TavroPendingChanges> type);
};

struct TavroPendingChangesResponse {
    OptionalText Href;
    OptionalText Id;
    Value Data;

    static void Describe(TypeDescription<TavroPendingChangesResponse> type);
};

// Records of the service that no operation of this client uses. The first three are like records within TavroTrigger
// and TavroABTest, but with less exact types.
struct SubTrigger {
    OptionalText Type;
    List Actions = nullptr;

    static void Describe(TypeDescription<SubTrigger> type);
};
struct PlatformTrigger {
    Shared<std::vector<SubTrigger>> SubTriggers;

    static void Describe(TypeDescription<PlatformTrigger> type);
};
struct ABTestGroup {
    Value ModulusResults;
    TextList Actions;

    static void Describe(TypeDescription<ABTestGroup> type);
};
struct UniversalLibraryTemplate {
    List Libraries = nullptr, SdkLibraries = nullptr, ThirdPartyLibraries = nullptr, GitSubmodules = nullptr;
    OptionalText Version, BundleName, Platform, PlatformVersion, Target;

    static void Describe(TypeDescription<UniversalLibraryTemplate> type);
};

}
