#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

// What the player sees of the launch.
namespace Tarrowby {

// Shows the progress of the launch, as RootProjectContext reports it.
class LoadingBarView final : public Component {
public:
    void MoveProgressTo(float progress);
    static void Describe(TypeDescription<LoadingBarView> type);

protected:
    void OnCreated() override;

private:
    Ref<Image> loadingBar;
};

// Says that the game could not start.
class LaunchErrorView final : public Component {
public:
    static void Describe(TypeDescription<LaunchErrorView> type);

protected:
    void OnCreated() override;

private:
    void Show() { message->SetActive(true); }

    Ref<SceneObject> message;
};

// Keeps an object, such as a cloud, in gentle motion about its place. The position depends on the time alone, so two
// screens with the same picture always show it alike.
class Drift final : public RectComponent {
public:
    static void Describe(TypeDescription<Drift> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;

    Vector2 place;
    // How far the object moves to either side, and the seconds for the way there and back.
    Vector2 distance;
    float period = 6;
    // Where in its period the motion starts, as a fraction.
    float lead = 0;
    // In degrees a second.
    float spin = 0;
};

}
