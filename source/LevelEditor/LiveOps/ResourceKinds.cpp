/*
 * Gives the tools one table through which they can handle resources of different classes alike.
 * Each row describes a kind and points to functions made from the templates below, which call the
 * service's typed operations and turn the typed answers into TavroResourcePtr. A lookup goes
 * through the rows in order and takes the first whose includes accepts the resource. The table is
 * constant, so the lookups share no changing state.
 */
#include "LevelEditor/LiveOps/ResourceKinds.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace LevelEditor {

namespace {

// Accepts classes derived from Resource, too. If one listed class derived from another, its row
// would have to stand before that of its base.
template <typename Resource>
bool Includes(const TavroResource &resource) {
    return dynamic_cast<const Resource *>(&resource) != nullptr;
}

// The service's operation is a template argument, not a captured value, so each instance is a
// plain function whose address fits the table's pointer.
template <typename Resource, auto operation>
FuturePtr<ResourceKind::Page> ListPage(ITavroService &service, const Tavro::ParamsGet &params) {
    return (service.*operation)(params)->Then(
        [](const std::shared_ptr<const Tavro::Responses<Resource>> &answer) -> ResourceKind::Page {
            // No answer gives an empty page, which differs from a search without matches: that
            // gives a Found with an empty list.
            if (!answer)
                return std::nullopt;
            std::vector<TavroResourcePtr> resources;
            for (const Tavro::Response<Resource> &response : Require(answer->Data, "data"))
                resources.push_back(response.Data);
            // The total comes from the service and isn't the size of the list: with a limit of 100
            // and 250 matches, it is 250 beside 100 resources.
            return ResourceKind::Found{std::move(resources), answer->Total};
        });
}

// Reduces an answer to its resource, as a pointer to the common base. A missing answer and an
// answer without data both become null.
template <typename Resource>
TavroResourcePtr Answered(const std::shared_ptr<const Tavro::Response<Resource>> &answer) {
    return answer ? answer->Data : nullptr;
}

template <typename Resource, auto create, auto update, auto patch>
FuturePtr<TavroResourcePtr> Write(ITavroService &service, ResourceOp op, const TavroResourcePtr &resource,
                                  int32_t timeoutMs) {
    // The three operations must have the same type for this choice to compile. Whatever is neither
    // Create nor Update is sent as a patch.
    const auto operation = op == ResourceOp::Create ? create : op == ResourceOp::Update ? update : patch;
    // The resource must belong to this row's class, as the cast gives null for any other. Callers
    // get the right row from ResourceKind::Of.
    return (service.*operation)(std::dynamic_pointer_cast<Resource>(resource), timeoutMs)->Then(&Answered<Resource>);
}

template <typename Resource, auto operation>
FuturePtr<ResourceKind::Deletion> Remove(ITavroService &service, const std::string &id, int32_t timeoutMs) {
    using Response = Kelvane::CommonSdk::HttpResponsePtr<Tavro::Response<Resource>>;
    // Unlike the other operations, this one receives the whole HTTP response, from which the
    // status code and text are kept beside the resource. The boxed response keeps the typed
    // original within reach.
    return (service.*operation)(id, timeoutMs)->Then([](const Response &response) -> ResourceKind::Deletion {
        return {response->StatusCode(), Answered<Resource>(response->Body()), response->ToString(),
                Value::Box(response)};
    });
}

template <typename Resource, auto operation>
FuturePtr<TavroResourcePtr> SetState(ITavroService &service, const std::string &id, const std::string &newState,
                                     int32_t timeoutMs) {
    return (service.*operation)(id, newState, timeoutMs)->Then(&Answered<Resource>);
}

using Service = ITavroService;
using KindFlags = TavroResourceTypeFlags;

// The values follow the order of ResourceKind's members, and operations left out at a row's end
// become null. So actions and triggers have no setState, and cohorts and subcohorts can only be
// listed. Each row has one flag of its own; together they give 1 + 2 + 4 + 8 + 16 + 32 = 63, the
// value of All, which a new kind would have to extend.
constexpr ResourceKind kinds[]{
    {"TavroModification", KindFlags::Mods, "/adjustments/mods/", &Includes<TavroModification>,
     &ListPage<TavroModification, &Service::GetModifications>,
     &Write<TavroModification, &Service::CreateModification, &Service::UpdateModification, &Service::PatchModification>,
     &Remove<TavroModification, &Service::DeleteModification>,
     &SetState<TavroModification, &Service::UpdateModificationState>},
    {"TavroABTest", KindFlags::ABTests, "/segmentation/ab_test/", &Includes<TavroABTest>,
     &ListPage<TavroABTest, &Service::GetABTests>,
     &Write<TavroABTest, &Service::CreateABTest, &Service::UpdateABTest, &Service::PatchABTest>,
     &Remove<TavroABTest, &Service::DeleteABTest>, &SetState<TavroABTest, &Service::UpdateABTestState>},
    {"TavroAction", KindFlags::Actions, "/adjustments/actions/", &Includes<TavroAction>,
     &ListPage<TavroAction, &Service::GetActions>,
     &Write<TavroAction, &Service::CreateAction, &Service::UpdateAction, &Service::PatchAction>,
     &Remove<TavroAction, &Service::DeleteAction>},
    {"TavroCohort", KindFlags::Cohorts, "/segmentation/cohorts/", &Includes<TavroCohort>,
     &ListPage<TavroCohort, &Service::GetCohorts>},
    {"TavroSubcohort", KindFlags::Subcohorts, "/segmentation/subcohorts?subCohortId=", &Includes<TavroSubcohort>,
     &ListPage<TavroSubcohort, &Service::GetSubcohorts>},
    {"TavroTrigger", KindFlags::Triggers, "", &Includes<TavroTrigger>, &ListPage<TavroTrigger, &Service::GetTriggers>,
     &Write<TavroTrigger, &Service::CreateTrigger, &Service::UpdateTrigger, &Service::PatchTrigger>},
};

}

// The span refers to the static table, so it stays valid while the program runs.
std::span<const ResourceKind> ResourceKind::All() { return kinds; }

const ResourceKind *ResourceKind::Of(const TavroResource *resource) {
    const auto found =
        std::ranges::find_if(kinds, [&](const ResourceKind &kind) { return resource && kind.includes(*resource); });
    return found == std::end(kinds) ? nullptr : found;
}

std::string ResourceKind::ClassOf(const TavroResource &resource) {
    const ResourceKind *const kind = Of(&resource);
    // For an object of a derived class, this is the name in the matching row, not the object's own
    // class.
    return kind ? std::string(kind->name) : "";
}

// Combinations such as Containers have names of their own beside the single flags; None has no
// name here.
DESCRIBED_ENUM(ResourceOp, "LevelEditor.PexlarTavroManager.ResourceOp", {"Create", ResourceOp::Create},
               {"Update", ResourceOp::Update}, {"Patch", ResourceOp::Patch})
DESCRIBED_ENUM(TavroResourceTypeFlags, "LevelEditor.PexlarTavroManager.TavroResourceTypeFlags",
               {"ABTests", TavroResourceTypeFlags::ABTests}, {"Mods", TavroResourceTypeFlags::Mods},
               {"Actions", TavroResourceTypeFlags::Actions}, {"Cohorts", TavroResourceTypeFlags::Cohorts},
               {"Subcohorts", TavroResourceTypeFlags::Subcohorts}, {"Triggers", TavroResourceTypeFlags::Triggers},
               {"Containers", TavroResourceTypeFlags::Containers},
               {"AllExceptCohorts", TavroResourceTypeFlags::AllExceptCohorts}, {"All", TavroResourceTypeFlags::All})

}
