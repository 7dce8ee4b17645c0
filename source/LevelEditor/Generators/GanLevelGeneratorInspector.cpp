/*
 * Lets the designer gather board shapes and turn the picked ones into levels. TryDownloading gets
 * pictures, either drawn on the spot or asked from the service by DownloadRoutine; both ways end
 * in Show, which compares the hash of each picture with the training data and adds a view for it.
 * A click picks or unpicks a shape, and picked shapes outlast the next round of pictures.
 * CreateAssets prepares the output folder and starts GanLevelGenerator on the picks. The loading
 * flag is set while the service is asked; it blocks a second request and drives the button and the
 * icon.
 */
#include "LevelEditor/Generators/GanLevelGeneratorInspector.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/LayoutShapes.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/WebRequest.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/TreeNode.h"
#include "LevelEditor/Generators/GanLevelGenerator.h"
#include "LevelEditor/Generators/GeneratedFolder.h"
#include "LevelEditor/Inspectors/PlainInspector.h"
#include "MatchGame/Board/Cells.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace LevelEditor {

using MatchGame::IsInside;
using Engine = GANLevelGeneratorDefinition::ModelGenerationEngine;

// For its hash, a shape is put into a larger square, the frame, at this place.
static constexpr int frameSize = 16, frameX = 4, frameY = 3, shapeSize = 9;
static const Color knownTint(1, 0.92156863f, 0.015686275f), pickedTint(0, 1, 0);

// --- Lifecycle ---

void GanLevelGeneratorInspector::Initialize(DataAsset *asset, PexlarConfig *config,
                                            const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    settingsInspector->InitializeWithParent(assetToEdit.Get(), config, this);
    RegisterSubAssetInspector(settingsInspector.Get());
}

// Only the settings have changes to save.
bool GanLevelGeneratorInspector::OnSave() { return settingsInspector->OnSave(); }

// Null if the settings inspector holds no asset of this type. TryDownloading and CreateAssets
// check this before they start, and the methods they lead to rely on it.
GANLevelGeneratorDefinition *GanLevelGeneratorInspector::Config() const {
    return dynamic_cast<GANLevelGeneratorDefinition *>(settingsInspector->assetToEdit.Get());
}

void GanLevelGeneratorInspector::PostInit() {
    // OnImageSelected toggles, so calling it for the picked shapes unpicks them all.
    for (const Shape &shape : shapes) {
        if (shape.isSelected)
            OnImageSelected(*shape.view);
    }
    AddOnce(scaleSlider->ValueChanged, {this, &GanLevelGeneratorInspector::OnScaleChanged});
    constexpr float middle = 50;
    scaleSlider->SetValueWithoutNotify(middle);
    OnScaleChanged(middle);
    if (shapes.empty())
        TryDownloading();
}

void GanLevelGeneratorInspector::OnUpdate() {
    generateMoreButton->SetInteractable(!loading);
    loadingIcon->Host()->SetActive(loading);
    constexpr float degreesPerSecond = -100;
    if (loading)
        loadingIcon->Rotate({0, 0, degreesPerSecond * FrameTime::Delta()});
}

void GanLevelGeneratorInspector::Close() {
    // A stopped DownloadRoutine never reaches its last line, which resets the flag. Without the
    // reset here, the button would stay disabled and TryDownloading would refuse to start.
    StopAllRoutines();
    loading = false;
}

void GanLevelGeneratorInspector::OnScaleChanged(float value) {
    // Maps 0 to 100 onto a scale from 1 to 3. The middle, 50, gives 2, which means cells of 200 by
    // 200 with gaps of 10.
    const float scale = std::clamp(value / 100, 0.0f, 1.0f) * 2 + 1;
    gridLayoutGroup->SetCellSize(Vector2(100, 100) * scale);
    gridLayoutGroup->SetSpacing(Vector2(5, 5) * scale);
}

// --- Shapes ---

void GanLevelGeneratorInspector::TryDownloading() {
    if (loading || !Config())
        return;
    if (Config()->modelGenerationEngine == Engine::TensorflowServer) {
        StartRoutine(DownloadRoutine());
        return;
    }
    DestroyChildren();
    std::vector<std::string> images;
    // Draws twice the number wanted, since Show may leave out known shapes and stops by itself
    // when it has enough. For an imageCount of 10, 20 are drawn and at most 10 are shown.
    for (int32_t i = 0; i < Config()->imageCount * 2; i++)
        images.push_back(Hostside::LayoutShape::Draw(SharedRandom()).ToPng());
    Show(images);
}

Routine GanLevelGeneratorInspector::DownloadRoutine() {
    loading = true;
    // Asks for more shapes than are needed, as some of them will be known already.
    constexpr float spare = 1.2f;
    const Dictionary wanted{{"count", int32_t(std::nearbyint(float(Config()->imageCount) * spare))}};
    DestroyChildren();
    WebRequest request("POST", ServerRoot::Fill(URL) + "/generate");
    request.SetHeader("Content-Type", "application/json");
    const std::string body = Json::Stringify(wanted);
    request.SetBody(Bytes(body.begin(), body.end()));
    request.Send();
    co_await request;
    std::string problem = request.Error();
    if (problem.empty()) {
        // A standard exception from reading the answer or from Show ends up in the same variable
        // as a failed request. Both are thus reported alike, and the routine still gets to the
        // reset of the flag at its end.
        try {
            const Bytes &answer = request.Body();
            const Dictionary tree = Json::Parse(std::string(answer.begin(), answer.end())).AsDictionary();
            std::vector<std::string> images;
            for (const Value &image : tree["images"].AsList()) {
                const Bytes file = FromBase64(image.AsText());
                images.emplace_back(file.begin(), file.end());
            }
            Show(images);
        } catch (const std::exception &error) {
            problem = error.what();
        }
    }
    if (!problem.empty()) {
        Norvex::Services::GetLogger<GanLevelGeneratorInspector>().Error("Error While Sending: {0}", problem);
        editorConfig->ShowNotifyAutohide("The service sends no shapes. Ask again, or choose OnDeviceModel", 5,
                                         Norvex::NotifySequence::None, Norvex::InfoType::Warning);
    }
    loading = false;
}

// A known shape is left out or shown with a yellow tint, depending on the settings. One that is
// left out doesn't lower the number still missing, so a later picture can take its place. If the
// pictures run out first, fewer than imageCount appear.
void GanLevelGeneratorInspector::Show(const std::vector<std::string> &images) {
    TryUpdateHashedTrainingData();
    int32_t missing = Config()->imageCount;
    for (const std::string &image : images) {
        if (missing <= 0)
            break;
        Owned<Texture2D> texture = Texture2D::Decode(image);
        texture->SetFilter(FilterMode::Point);
        const bool isKnown = cachedHashedTrainingData->contains(HashFrom9x9Texture(*texture));
        if (isKnown && Config()->filterOutPredictionsContainedInTrainingDataset)
            continue;
        AddView(std::move(texture), isKnown);
        missing--;
    }
}

void GanLevelGeneratorInspector::AddView(Owned<Texture2D> texture, bool isKnown) {
    SceneObject *const object = SceneObject::New("image-encoded-image", imagesContainer.Get());
    auto *const view = object->AddComponent<RawImage>();
    view->SetTexture(texture.get());
    view->SetColor(isKnown ? knownTint : Color::White);
    object->AddComponent<Button>()->Clicked.Add({this, [this, view] { OnImageSelected(*view); }});
    // The shape owns the texture that the view shows, so it must stay in the list as long as the
    // view exists. The click handler holds the view and not the shape, because shapes move in
    // memory when the list grows.
    shapes.push_back({view, std::move(texture)});
}

void GanLevelGeneratorInspector::DestroyChildren() {
    // The predicate also does the work. It is called once for each shape, and destroys the view
    // before the texture of that shape is freed.
    std::erase_if(shapes, [](const Shape &shape) {
        if (!shape.isSelected)
            DestroyImmediate(shape.view->Host());
        return !shape.isSelected;
    });
}

void GanLevelGeneratorInspector::OnImageSelected(RawImage &image) {
    const auto shape = std::ranges::find(shapes, &image, [](const Shape &each) { return each.view.Get(); });
    if (shape == shapes.end())
        return;
    shape->isSelected = !shape->isSelected;
    image.SetColor(shape->isSelected ? pickedTint : Color::White);
}

std::vector<GanLevelGeneratorInspector::LayoutTexture> GanLevelGeneratorInspector::GetSelectedImageTextures() const {
    std::vector<LayoutTexture> textures;
    for (const Shape &shape : shapes) {
        if (shape.isSelected)
            textures.emplace_back(shape.texture.get());
    }
    return textures;
}

// --- Training data ---

void GanLevelGeneratorInspector::TryUpdateHashedTrainingData() {
    if (cachedHashedTrainingData)
        return;
    // Made before anything can fail, since Show needs the set to be there. Without a config or a
    // readable file it stays empty, so no shape counts as known, and later calls don't try again.
    cachedHashedTrainingData.emplace();
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    if (!config)
        return;
    try {
        const std::string text =
            ReadFile(ContentLoader::Current().Root() / config->ganLevelGenerationSettings.trainingDataHashFilePath);
        for (const std::string &line : Split(text, "\n"))
            cachedHashedTrainingData->insert(line);
    } catch (const std::exception &error) {
        Console::Log(std::string("Error reading file: ") + error.what());
    }
}

// Goes column by column, with x in the outer loop, and the lines of the training data file must
// have the same order to match. Pixel (0, 0) belongs to i = 4 and j = 3, which is character 4 * 16
// + 3 = 67, and pixel (8, 8) is character 12 * 16 + 11 = 203. Cells around the shape, or beyond
// the edge of a smaller picture, become Token0.
std::string GanLevelGeneratorInspector::HashFrom9x9Texture(const Texture2D &image) {
    std::string hash;
    for (int i = 0; i < frameSize; i++) {
        for (int j = 0; j < frameSize; j++) {
            const Vector2Int pixel(i - frameX, j - frameY);
            const bool isCell = IsInside(pixel, Vector2Int(shapeSize, shapeSize)) && IsInside(pixel, image.Size()) &&
                                image.GetPixel(pixel.x, pixel.y).r > 0;
            hash += isCell ? Token1 : Token0;
        }
    }
    return hash;
}

// Expects the numbers in the order in which HashFrom9x9Texture writes its characters. The crop of
// 81 numbers therefore begins at number 67 of each 256. For image 1, start is 256, and its crop
// begins at 323.
std::pair<std::vector<std::vector<float>>, std::vector<std::string>>
GanLevelGeneratorInspector::SeparateAndCropImages(int32_t imageCount, const std::vector<float> &outputArray) {
    std::pair<std::vector<std::vector<float>>, std::vector<std::string>> result;
    for (int32_t k = 0; k < imageCount; k++) {
        const size_t start = size_t(k) * frameSize * frameSize;
        std::string &hash = result.second.emplace_back();
        // This loop reads all 256 numbers of the image, and at() throws if the output is too
        // short. That keeps the unchecked reads for the crop below in range.
        for (size_t i = 0; i < frameSize * frameSize; i++)
            hash += outputArray.at(start + i) > 0 ? Token1 : Token0;
        std::vector<float> &crop = result.first.emplace_back();
        for (size_t m = 0; m < shapeSize; m++) {
            for (size_t j = 0; j < shapeSize; j++)
                crop.push_back(outputArray[start + frameSize * (m + frameX) + j + frameY]);
        }
    }
    return result;
}

float GanLevelGeneratorInspector::NextGaussian(RandomGenerator &random, double mu, double sigma) {
    const auto next = [&] { return double(random.NextWord()) / 4294967296.0; };
    // The Box-Muller method makes one normal number from two uniform ones. With 32-bit words,
    // next() is at least 0 and below 1, so these two are above 0 and the logarithm stays finite.
    // If the first is 1, the result is mu.
    const double first = 1 - next(), second = 1 - next();
    return float(std::sqrt(-2 * std::log(first)) * std::sin(2 * std::numbers::pi * second) * sigma + mu);
}

// --- Levels ---

void GanLevelGeneratorInspector::CreateAssets() {
    const std::string levelPath = assetPath();
    if (levelPath.empty() || !Config()) {
        editorConfig->ShowNotifyAutohide("Invalid level path");
        return;
    }
    if (GetSelectedImageTextures().empty()) {
        editorConfig->ShowNotifyAutohide("Please select 1 or more shapes");
        return;
    }
    // For "Levels/a.asset", the stem is "Levels/a" and the folder "Levels/". An empty
    // outputFolderName then leads to "Levels/a_generated", and the name "out" to "Levels/out".
    const std::string stem = levelPath.substr(0, levelPath.rfind('.')), folder = stem.substr(0, stem.rfind('/') + 1);
    const std::string &own = Config()->outputFolderName;
    // Only a plain name is safe, as all that is in the folder goes to the trash.
    if (own == "." || own == ".." || own.find_first_of("/\\") != std::string::npos) {
        editorConfig->ShowNotifyAutohide("The output folder must be one plain name");
        return;
    }
    const std::string outputFolder = own.empty() ? stem + "_generated" : folder + own;
    // The callback may run long after this method has returned, as the user may be asked first. It
    // reads the picks and the settings as they are at that time.
    TryCreateOutputFolder(outputFolder)->WithValue({this, [this, outputFolder](bool isReady) {
                                                        if (isReady)
                                                            StartRoutine(GanLevelGenerator::Generate(
                                                                *this, std::make_shared<TreeNode>(outputFolder),
                                                                GetSelectedImageTextures(), Config()->levelTemplateName,
                                                                Config()->baseLevelName));
                                                    }});
}

std::shared_ptr<Norvex::Future<bool>> GanLevelGeneratorInspector::TryCreateOutputFolder(const std::string &name) const {
    return GeneratedFolder::Open(name, GetTransform());
}

void GanLevelGeneratorInspector::Describe(TypeDescription<GanLevelGeneratorInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&GanLevelGeneratorInspector::imagesContainer, &GanLevelGeneratorInspector::generateMoreButton,
                &GanLevelGeneratorInspector::gridLayoutGroup, &GanLevelGeneratorInspector::scaleSlider,
                &GanLevelGeneratorInspector::loadingIcon, &GanLevelGeneratorInspector::settingsInspector,
                &GanLevelGeneratorInspector::URL>()
        .Methods<&GanLevelGeneratorInspector::TryDownloading, &GanLevelGeneratorInspector::CreateAssets,
                 &GanLevelGeneratorInspector::Close>();
}
DESCRIBED_TYPE(GanLevelGeneratorInspector, "LevelEditor.GanLevelGeneratorInspector")

}
