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

// What the administration service can do with one kind of resources, so that the tools can treat all kinds alike.
struct ResourceKind {
    struct Found {
        std::vector<TavroResourcePtr> resources;
        // The number of all matches, also beyond the limit.
        int32_t total;
    };
    // Empty if the service has refused.
    using Page = std::optional<Found>;
    struct Deletion {
        int32_t statusCode;
        // The resource as the service returns it; may be null.
        TavroResourcePtr resource;
        std::string responseText;
        Value response;
    };

    // The name of the resources' class.
    std::string_view name;
    TavroResourceTypeFlags flag;
    // The address of a resource's page in the service's console, up to the id; empty if there is none.
    std::string_view consolePage;
    bool (*includes)(const TavroResource &resource);
    FuturePtr<Page> (*list)(ITavroService &service, const Tavro::ParamsGet &params);
    // Creates, updates or patches the resource. The future's value is null if the service refuses. Like remove and
    // setState, write is null if the service has no such operation.
    FuturePtr<TavroResourcePtr> (*write)(ITavroService &service, ResourceOp op, const TavroResourcePtr &resource,
                                         int32_t timeoutMs) = nullptr;
    FuturePtr<Deletion> (*remove)(ITavroService &service, const std::string &id, int32_t timeoutMs) = nullptr;
    FuturePtr<TavroResourcePtr> (*setState)(ITavroService &service, const std::string &id, const std::string &newState,
                                            int32_t timeoutMs) = nullptr;

    // Returns all kinds, in the order in which resources are looked up.
    static std::span<const ResourceKind> All();
    // Returns the resource's kind; null if resource is null.
    static const ResourceKind *Of(const TavroResource *resource);
    // Returns the name of the class, such as "TavroAction".
    static std::string ClassOf(const TavroResource &resource);
    template <typename Resource>
    static const ResourceKind &Of() {
        static const Resource example;
        return *Of(&example);
    }
};

}
