/*
 * Measures one frame of a scene that combines moving components, sprites, an interface and
 * animators, to show what they cost together. LoadBouncingBlock prepares the controller and the
 * font from a temporary folder, WholeFrame builds the scene, and RunFrames times it and resets the
 * state afterwards.
 */
#include "FrameTimer.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <filesystem>
#include <fstream>
#include <string>

namespace {

AnimatorController *LoadBouncingBlock() {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "WholeFrameBenchmarks";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Bounce.json")
        << R"({ "type": "AnimationClip", "length": 1, "wrap": "Loop", "animate": { ".": {
        "position.y": { "0": 0, "0.5": 1, "1": 0 }, "scale": { "0": 1, "0.2": 1.2, "1": 1 },
        "color": { "0": "white", "0.5": "#FFD040", "1": "white" } } } })";
    std::ofstream(folder / "Block.json") << R"({ "type": "AnimatorController",
        "parameters": { "Hit": "trigger" },
        "states": [{ "name": "Idle", "clip": "Bounce", "to": { "Hit": "Hit" } }, { "name": "Hit", "to": { "Idle": "end" } }] })";
    // The content folder is about to be the temporary one, so the real fonts are linked into it.
    // The path is relative, so the benchmark has to be started where content/fonts can be found.
    std::filesystem::create_directory_symlink(std::filesystem::absolute("content/fonts"), folder / "fonts");
    ContentLoader::SetFolder(folder);
    const Ref<AnimatorController> controller = ContentLoader::Current().Load<AnimatorController>("Block");
    // Asks for the font while its folder still exists, as the labels need it only later.
    Font::Default();
    // Removes the link to the fonts but not the fonts behind it. The folder has to go, because
    // making the link fails if it already exists, and the benchmark library may call the function
    // several times.
    std::filesystem::remove_all(folder);
    return controller.Get();
}

// A busy level screen: 2,000 components that update, a board of 500 sprites, an interface with 100 labels on buttons,
// and 50 animators, half of them in the interface.
void WholeFrame(benchmark::State &state) {
    AnimatorController *controller = LoadBouncingBlock();
    for (int i = 0; i < 2000; ++i)
        SceneObject::New("Mover")->AddComponent<Mover>();
    for (int i = 0; i < 500; ++i) {
        auto *sprite = SceneObject::New("Sprite")->AddComponent<SpriteRenderer>();
        // The board is 10 wide and 50 high, so each sprite has its own place.
        sprite->GetTransform()->SetPosition({float(i % 10), float(i / 10), 0});
        // 25 animators here and 25 on the buttons below make the 50. One controller serves them
        // all, and its clip animates a color on sprites and pictures alike.
        if (i < 25)
            sprite->AddComponent<Animator>()->SetController(controller);
    }
    SceneObject::New("Events")->AddComponent<EventSystem>();
    auto *canvas = SceneObject::New("Canvas")->AddComponent<Canvas>();
    canvas->AddComponent<CanvasScaler>();
    canvas->AddComponent<GraphicRaycaster>();
    auto *grid = SceneObject::New("Grid", canvas->GetTransform())->AddComponent<GridLayoutGroup>();
    grid->GetRectTransform()->Stretch();
    for (int i = 0; i < 100; ++i) {
        auto *image = SceneObject::New("Button", grid->GetTransform())->AddComponent<Image>();
        image->AddComponent<Button>();
        auto *label = SceneObject::New("Text", image->GetTransform())->AddComponent<Label>();
        label->GetRectTransform()->Stretch();
        label->SetText("Level " + std::to_string(i));
        // Keeps the pointer's raycasts from the texts, which cover their buttons completely.
        label->SetRaycastTarget(false);
        if (i < 25)
            image->AddComponent<Animator>()->SetController(controller);
    }
    Input::PostPointer({50, 1900});
    RunFrames(state);
}
BENCHMARK(WholeFrame)->Unit(benchmark::kMicrosecond);

}
