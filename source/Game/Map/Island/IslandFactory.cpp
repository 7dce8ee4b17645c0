/*
 * Makes map objects from their data: the object type selects a definition, Take supplies an
 * instance for it, and Setup gives the data to the component found inside. A failed step ends in
 * RefuseToCreate, which logs the reason and yields null.
 */
#include "Game/Map/Island/IslandFactory.h"

#include "Game/Map/IslandCanvasLayoutConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using Norvex::Services;

const WeakReference &IslandLevelButtonABTestDefinition::Template() const {
    // The configuration is read at each call, so the choice can change between two objects.
    // Without a templateB it isn't read.
    const bool usesB = !templateB.IsEmpty() && Services::Config()->Get<IslandCanvasLayoutConfig>()->levelButtonABTest;
    return usesB ? templateB : IslandObjectFactoryDefinition::Template();
}

// The default argument is evaluated where the function is called, so the log names the place that
// refused, not this function.
static std::nullptr_t RefuseToCreate(std::string_view why, Norvex::CallSite site = std::source_location::current()) {
    Services::GetLogger<IslandFactory>().Error({why, site});
    return nullptr;
}

IslandObject *IslandFactory::Create(const IslandObject::Data &data) {
    if (!data)
        return RefuseToCreate("Cannot create object from null IIslandObjectData");
    const IslandObjectFactoryDefinition *definition = LookupDefinition(data->ObjectType());
    // Builds the name only when a message needs it. It is empty if the type has no definition.
    const auto templateName = [definition] { return definition ? definition->Template().GUID() : std::string(); };
    SceneObject *instance = definition ? Take(data->ObjectType()) : nullptr;
    if (!instance)
        return RefuseToCreate("IslandFactory could not locate " + templateName());

    auto *object = instance->GetComponentInChildren<IslandObject>(true);
    if (!object) {
        // The caller gets only null and could not release the instance, so it is destroyed here.
        Destroy(instance);
        return RefuseToCreate(templateName() + " does not contain a component of type islandObject");
    }
    object->Setup(data);
    return object;
}

void IslandObjectFactoryDefinition::Describe(TypeDescription<IslandObjectFactoryDefinition> type) {
    type.Base<ScriptableTemplateDefinition<int32_t>>().Fields<&IslandObjectFactoryDefinition::templateType>();
}
void IslandLevelButtonABTestDefinition::Describe(TypeDescription<IslandLevelButtonABTestDefinition> type) {
    type.Base<IslandObjectFactoryDefinition>().Fields<&IslandLevelButtonABTestDefinition::templateB>();
}
DESCRIBED_TYPE(IslandObjectFactoryDefinition, "Tarrowby.IslandObjectFactoryDefinition")
DESCRIBED_TYPE(IslandLevelButtonABTestDefinition, "Tarrowby.IslandLevelButtonABTestDefinition")

}
