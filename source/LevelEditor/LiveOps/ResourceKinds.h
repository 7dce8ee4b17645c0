#pragma once

#include "TavroSdk/ITavroService.h"
#include "TavroSdk/Records/ResourceMap.h"

#include <span>

namespace LevelEditor {

namespace Tavro = Kelvane::TavroSdk;
using Kelvane::CommonSdk::FuturePtr;
using Kelvane::TavroSdk::ITavroService;
using Kelvane::TavroSdk::ResourceMap;
using Kelvane::TavroSdk::TavroABTest;
using Kelvane::TavroSdk::TavroAction;
using Kelvane::TavroSdk::TavroCohort;
using Kelvane::TavroSdk::TavroDeviceGroup;
using Kelvane::TavroSdk::TavroFingerprint;
using Kelvane::TavroSdk::TavroModification;
using Kelvane::TavroSdk::TavroResource;
using Kelvane::TavroSdk::TavroSubcohort;
using Kelvane::TavroSdk::TavroTrigger;
using TavroResourcePtr = std::shared_ptr<TavroResource>;

enum class ResourceOp : int32_t { Create, Update, Patch };

// Bits.
enum class TavroResourceTypeFlags : int32_t {
    None = 0,
    ABTests = 1,
    Mods = 2,
    Actions = 4,
    Cohorts = 8,
    Subcohorts = 16,
    Triggers = 32,
    Containers = ABTests | Mods,
    AllExceptCohorts = Containers | Actions,
    All = 63
};
constexpr TavroResourceTypeFlags operator|(TavroResourceTypeFlags a, TavroResourceTypeFlags b) {
    return TavroResourceTypeFlags(int32_t(a) | int32_t(b));
}
constexpr bool operator&(TavroResourceTypeFlags a, TavroResourceTypeFlags b) { return (int32_t(a) & int32_t(b)) != 0; }

// What the administration service can do with one kind of resources. So the tools treat all kinds alike.
struct ResourceKind {
    struct Found {
        std::vector<TavroResourcePtr> resources;
        // Of all that match, also beyond the limit.
        int32_t total;
    };
    // None where the service has refused.
    using Page = std::optional<Found>;
    struct Deletion {
        int32_t statusCode;
        // As the service gives it back. May be none.
        TavroResourcePtr resource;
        std::string responseText;
        Value response;
    };

    // That of the record's class.
    std::string_view name;
    TavroResourceTypeFlags flag;
    // In the service's console, up to the id; empty where it has none.
    std::string_view consolePage;
    bool (*includes)(const TavroResource &resource);
    FuturePtr<Page> (*list)(ITavroService &service, const Tavro::ParamsGet &params);
    // These are none where the service has no such operation. A refused resource comes back as none.
    FuturePtr<TavroResourcePtr> (*write)(ITavroService &service, ResourceOp op, const TavroResourcePtr &resource,
                                         int32_t timeoutMs) = nullptr;
    FuturePtr<Deletion> (*remove)(ITavroService &service, const std::string &id, int32_t timeoutMs) = nullptr;
    FuturePtr<TavroResourcePtr> (*setState)(ITavroService &service, const std::string &id, const std::string &newState,
                                            int32_t timeoutMs) = nullptr;

    // In the order in which lookups go through them.
    static std::span<const ResourceKind> All();
    // None for no resource.
    static const ResourceKind *Of(const TavroResource *resource);
    // "TavroAction"
    static std::string ClassOf(const TavroResource &resource);
    template <typename Resource>
    static const ResourceKind &Of() {
        static const Resource example;
        return *Of(&example);
    }
};

}
