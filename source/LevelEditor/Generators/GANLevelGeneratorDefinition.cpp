/*
 * Describes the fields of the settings asset and supplies the names offered for its level
 * template. LevelTemplates reads them from the current board inspector's level type whenever it is
 * called, so they follow the configuration.
 */
#include "LevelEditor/Generators/GANLevelGeneratorDefinition.h"

#include "Foundation/Describe.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/TextChoices.h"

namespace LevelEditor {

std::vector<std::string> GANLevelGeneratorDefinition::LevelTemplates() {
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const AssetTypeInfo *const type = config ? config->LevelAssetTypeInfo() : nullptr;
    // Without a configuration, the one choice is the empty name, which stands for the default
    // template.
    if (!type)
        return {""};
    std::vector<std::string> names;
    // An empty slot gives an empty name, so the names keep the positions of the templates.
    for (const Ref<DataAsset> &model : type->assetTemplates)
        names.push_back(model ? model->Name() : "");
    return names;
}

using Engine = GANLevelGeneratorDefinition::ModelGenerationEngine;
DESCRIBED_ENUM(Engine, "LevelEditor.GANLevelGeneratorDefinition.ModelGenerationEngine",
               {"OnDeviceModel", Engine::OnDeviceModel}, {"TensorflowServer", Engine::TensorflowServer})

void GANLevelGeneratorDefinition::Describe(TypeDescription<GANLevelGeneratorDefinition> type) {
    // levelTemplateName is described apart from the others, as it is the field with a list of
    // choices.
    type.Base<DataAsset>()
        .Fields<&GANLevelGeneratorDefinition::imageCount, &GANLevelGeneratorDefinition::modelGenerationEngine,
                &GANLevelGeneratorDefinition::filterOutPredictionsContainedInTrainingDataset>()
        .Field<&GANLevelGeneratorDefinition::levelTemplateName>("levelTemplateName", TextChoices{&LevelTemplates})
        .Fields<&GANLevelGeneratorDefinition::outputFolderName, &GANLevelGeneratorDefinition::baseLevelName>();
}
DESCRIBED_TYPE(GANLevelGeneratorDefinition, "LevelEditor.GANLevelGeneratorDefinition")

}
