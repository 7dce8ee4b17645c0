/*
 * Runs the actions behind hot keys, attaches key managers to scene objects, and lists the
 * described fields of a key map. A map nests contexts, mappings and key data, and each level has
 * its own description. A manager is given the map it was created from, and an action pairs a
 * method with the object it is called on.
 */
#include "LevelEditor/Workbench/PexlarHotKeyMappingDefinition.h"

#include "Hostside/Scene/SceneObject.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor {

using Definition = PexlarHotKeyMappingDefinition;

// The result only tells that a call was made, not how the method fared. False means that no method
// is set or that the object is null.
bool Definition::ActionData::ExecuteAction(const std::string &param) const {
    if (!actionRPC.IsValid() || !objInstance)
        return false;
    const Instance instance = Instance::Of(*objInstance);
    actionRPC.ExecuteMember(instance.Class(), instance.Address(), {param});
    return true;
}

PexlarHotKeyManager *Definition::Create(SceneObject *attachTo, bool modal) {
    auto *const manager = attachTo->AddComponent<PexlarHotKeyManager>();
    manager->Initialize(this, modal);
    return manager;
}

using KeyModifier = Definition::KeyModifier;
DESCRIBED_ENUM(KeyModifier, "LevelEditor.PexlarHotKeyMappingDefinition.KeyModifier", {"None", KeyModifier::None},
               {"Shift", KeyModifier::Shift}, {"OptionAlt", KeyModifier::OptionAlt}, {"Control", KeyModifier::Control},
               {"Command", KeyModifier::Command})

void Definition::KeyData::Describe(TypeDescription<KeyData> type) {
    type.Fields<&KeyData::keyCodeStart, &KeyData::keyCodeEnd, &KeyData::keyModifier, &KeyData::needsFocus>();
}
void Definition::MappingData::Describe(TypeDescription<MappingData> type) {
    type.Fields<&MappingData::param, &MappingData::keyInfo>();
}
void Definition::ContextData::Describe(TypeDescription<ContextData> type) {
    // actionInfo is left out here, which is what keeps it out of the described data.
    type.Fields<&ContextData::contextName, &ContextData::description, &ContextData::keyActionMappings>();
}
void Definition::Describe(TypeDescription<PexlarHotKeyMappingDefinition> type) {
    type.Base<DataAsset>().Fields<&Definition::mappingContexts>();
}
DESCRIBED_TYPE(PexlarHotKeyMappingDefinition, "LevelEditor.PexlarHotKeyMappingDefinition")

}
