#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace LevelEditor {

// How levels are made of shapes that a model has drawn, and where they go.
class GANLevelGeneratorDefinition final : public DataAsset {
public:
    enum class ModelGenerationEngine : int32_t {
        // The workbench draws the shapes itself.
        OnDeviceModel,
        TensorflowServer
    };

    // How many shapes are shown at a time.
    int32_t imageCount = 14;
    ModelGenerationEngine modelGenerationEngine = ModelGenerationEngine::OnDeviceModel;
    // Whether to leave out shapes that the model has learnt from.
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
