#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace LevelEditor {

// Settings for making levels from shapes that a generative model has drawn.
class GANLevelGeneratorDefinition final : public DataAsset {
public:
    enum class ModelGenerationEngine : int32_t {
        // The workbench generates the levels' shapes itself.
        OnDeviceModel,
        TensorflowServer
    };

    // How many shapes are shown at a time.
    int32_t imageCount = 14;
    ModelGenerationEngine modelGenerationEngine = ModelGenerationEngine::OnDeviceModel;
    bool filterOutPredictionsContainedInTrainingDataset = false;
    // Empty for the default template.
    std::string levelTemplateName;
    // A folder beside this asset. If empty, it is called like the asset, with "_generated".
    std::string outputFolderName;
    std::string baseLevelName;

    int32_t ImageCount() const { return imageCount; }
    ModelGenerationEngine ModelEngine() const { return modelGenerationEngine; }
    bool FilterOutPredictionsContainedInTrainingDataset() const {
        return filterOutPredictionsContainedInTrainingDataset;
    }
    const std::string &LevelTemplateName() const { return levelTemplateName; }
    const std::string &OutputFolderName() const { return outputFolderName; }
    const std::string &BaseLevelName() const { return baseLevelName; }

    // The names to choose levelTemplateName from.
    static std::vector<std::string> LevelTemplates();

    static void Describe(TypeDescription<GANLevelGeneratorDefinition> type);
};

}
