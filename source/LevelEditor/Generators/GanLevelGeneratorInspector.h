#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Foundation/Random.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Drawing/Texture.h"
#include "LevelEditor/Generators/GANLevelGeneratorDefinition.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include <set>

namespace Norvex {
template <typename T>
class Future;
}

namespace LevelEditor {

class PlainInspector;

// Shows shapes of boards that a model has drawn. The designer picks some, and each becomes a level.
class GanLevelGeneratorInspector final : public AbstractInspectorController, public Norvex::IWorksUnseen {
public:
    static constexpr char Token1 = '1';
    static constexpr char Token0 = '0';
    using LayoutTexture = Ref<const Texture2D>;

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    bool OnSave() override;

    GANLevelGeneratorDefinition *Config() const;
    std::vector<LayoutTexture> GetSelectedImageTextures() const;

    // Keeps the picked shapes, and replaces all others by new ones.
    void TryDownloading();
    bool IsAtWork() const override { return loading; }
    bool HasResults() const override { return !shapes.empty(); }
    void Close();
    void OnScaleChanged(float value);
    void OnImageSelected(RawImage &image);
    // Makes a level from each picked shape.
    void CreateAssets();

    // Returns 256 characters: the shape in the middle of a frame of 16 by 16 cells.
    static std::string HashFrom9x9Texture(const Texture2D &image);
    // The shapes in the output of a model, with 256 numbers for each, and their hashes.
    static std::pair<std::vector<std::vector<float>>, std::vector<std::string>>
    SeparateAndCropImages(int32_t imageCount, const std::vector<float> &outputArray);
    static float NextGaussian(RandomGenerator &random, double mu = 0, double sigma = 1);

    static void Describe(TypeDescription<GanLevelGeneratorInspector> type);

protected:
    void PostInit() override;
    void OnDisabled() override { loading = false; }

private:
    struct Shape {
        Ref<RawImage> view;
        Owned<Texture2D> texture;
        bool isSelected = false;
    };

    void OnUpdate() override;
    Routine DownloadRoutine();
    void Show(const std::vector<std::string> &images);
    void AddView(Owned<Texture2D> texture, bool isKnown);
    void DestroyChildren();
    void TryUpdateHashedTrainingData();
    std::shared_ptr<Norvex::Future<bool>> TryCreateOutputFolder(const std::string &name) const;

    Ref<RectTransform> imagesContainer;
    Ref<Button> generateMoreButton;
    Ref<GridLayoutGroup> gridLayoutGroup;
    Ref<DraggedValue> scaleSlider;
    Ref<Transform> loadingIcon;
    Ref<PlainInspector> settingsInspector;
    // The address of the service. "{server}" is the backend.
    std::string URL;

    std::optional<std::set<std::string>> cachedHashedTrainingData;
    std::vector<Shape> shapes;
    bool loading = false;
};

}
