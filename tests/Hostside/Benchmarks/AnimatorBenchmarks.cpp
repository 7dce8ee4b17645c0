/*
 * Measures frames in which animators or tweens move objects. LoadController writes a clip and a
 * controller to a temporary folder, and each benchmark fills the scene and hands over to
 * RunFrames, which does the timing and the resetting. As a result, the setup isn't part of the
 * measured time.
 */
#include "FrameTimer.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/ContentLoader.h"

#include <filesystem>
#include <fstream>

namespace {

AnimatorController *LoadController() {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "AnimatorBenchmarks";
    std::filesystem::create_directories(folder);
    // The stream is a temporary object, so the file is closed at the end of the statement and
    // complete when it is loaded.
    std::ofstream(folder / "Bounce.json")
        << R"({ "type": "AnimationClip", "length": 1, "wrap": "Loop", "animate": { ".": {
        "position.y": { "0": 0, "0.5": 1, "1": 0 }, "scale": { "0": 1, "0.2": 1.2, "1": 1 }, "rotation": { "0": 0, "1": 90 } } } })";
    std::ofstream(folder / "Block.json") << R"({ "type": "AnimatorController",
        "parameters": { "Hit": "trigger", "Break": "trigger", "Lit": false, "Moves": 3 },
        "states": [{ "name": "Idle", "clip": "Bounce", "to": { "Hit": "Hit", "Lit": "Lit, at 0.5", "Low": "Moves < 2" } },
                   { "name": "Hit", "to": { "Idle": "end" } }, { "name": "Lit", "clip": "Bounce", "to": { "Idle": "!Lit" } },
                   { "name": "Low" }, { "name": "Broken" }],
        "any": { "Broken": "Break" } })";
    ContentLoader::SetFolder(folder);
    const Ref<AnimatorController> controller = ContentLoader::Current().Load<AnimatorController>("Block");
    // The folder is deleted after loading, so no file in it is read during the measured frames.
    std::filesystem::remove_all(folder);
    return controller.Get();
}

// The arguments are the number of animators, which move three things each, and the number of components that also
// update in each frame.
void RunningAnimators(benchmark::State &state) {
    AnimatorController *controller = LoadController();
    for (int i = 0; i < state.range(0); ++i)
        SceneObject::New("Block")->AddComponent<Animator>()->SetController(controller);
    for (int i = 0; i < state.range(1); ++i)
        SceneObject::New("Mover")->AddComponent<Mover>();
    RunFrames(state);
}
// The first pair is the cost of the other components alone. Together with the second it shows
// whether the third, which has both, costs more than their sum.
BENCHMARK(RunningAnimators)
    ->Args({0, 2000})
    ->Args({50, 0})
    ->Args({50, 2000})
    ->Args({1000, 0})
    ->Unit(benchmark::kMicrosecond);

void RunningTweens(benchmark::State &state) {
    for (int i = 0; i < state.range(0); ++i) {
        Transform *transform = SceneObject::New("Icon")->GetTransform();
        TweenSequence().Append(TweenStep::MoveLocal(transform, {1, 1, 0}, 1)).SetLoops(-1, true);
    }
    RunFrames(state);
}
BENCHMARK(RunningTweens)->Arg(100)->Unit(benchmark::kMicrosecond);

}
