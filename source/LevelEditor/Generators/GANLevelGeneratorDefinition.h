#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace LevelEditor {

// How levels are made of shapes that a model has drawn, and where they go.
class GANLevelGeneratorDefinition final : public DataAsset {
public:
    enum class ModelGenerationEngine : int32_t {
        // The workbench draws them by itself.
        OnDeviceModel,
        TensorflowServer
    };

    // Shown at a time.
    int32_t imageCount = 14;
    ModelGenerationEngine modelGenerationEngine = ModelGenerationEngine::OnDeviceModel;
    // Shapes that the model has learnt from aren't shown.
    bool filterOutPredictionsContainedInTrainingDataset = false;
    // Empty for the usual one.
    std::string levelTemplateName;
    // Beside this asset. Empty for its name with "_generated".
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
