#pragma once

#include "Hostside/Canvas/Image.h"

// The clouds and the floating island of the world beyond the last level. The map switches them on and off by static
// functions, since only one map exists at a time.
namespace Tarrowby {

struct Cloud {
    Ref<Image> Img;
    // Anchored positions.
    Vector2 InitialPosition;
    Vector2 FinalPosition;
    // In seconds.
    float TravelTime = 0;
    float CurrentTime = 0;
    bool IsNotVisible = false;
};

// Lets clouds drift from the left to the right, across the rectangle of its parent.
class CloudManager final : public Component {
public:
    // Whether the clouds move.
    static bool Animate();
    static void SetAnimate(bool does);
    static bool CloudsEnabled();
    static void SetCloudsEnabled(bool are);
    static const std::vector<Cloud> &CloudsToAnimate();

    // Adds the clouds, but only for a player who has finished the last level.
    static void PopulateClouds();
    static void ResetClouds();
    // Clears all static values, including the current manager.
    static void ResetStatics();

    static void Describe(TypeDescription<CloudManager> type);

protected:
    void OnCreated() override;

private:
    void OnLateUpdate() override;
    Cloud NewCloud(bool startsUpperRight) const;
    void Restyle(const Cloud &cloud) const;
    void Drift(Cloud &cloud) const;
    Vector2 HalfOfSky() const;

    std::vector<Ref<Sprite>> cloudList;
    // Seconds for a cloud's way across.
    float timeOfTravelMin = 1000;
    float timeOfTravelMax = 1500;
    int32_t numberOfClouds = 0;
    // The edge lengths of the smallest and of the largest possible cloud.
    Vector2 cloudMinMaxSize;
};

// Lets an island rise and sink evenly.
class SimpleFloatAnimation final : public Component {
public:
    static bool Animate();
    static void SetAnimate(bool does);
    // Whether the island has been moved elsewhere, and is to float from there.
    static bool TransformPositionChanged();
    static void SetTransformPositionChanged(bool has);
    void SetIslandTransforms();

    static void Describe(TypeDescription<SimpleFloatAnimation> type);

protected:
    void OnStart() override;

private:
    void OnLateUpdate() override;

    // `speed` is in units a second. `distance` is a time: for so many seconds the island rises, then it sinks as long.
    float speed = 1;
    float distance = 1;

    Vector3 islandPosition;
};

}
