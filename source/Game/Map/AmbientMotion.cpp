/*
 * Moves the clouds and the floating island in late updates, after the frame's other movements. The
 * switches and the list of clouds are kept process-wide, so the static functions work without an
 * instance, while the settings come from the manager that registers itself in OnCreated.
 * PopulateClouds needs that manager and only enables the clouds; they stand still until
 * SetAnimate(true) is called too. From then on each cloud glides to the right edge and starts
 * again at the left one. The island has switches of its own and floats above a remembered
 * position.
 */
#include "Game/Map/AmbientMotion.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Game/Player/User.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

namespace {
struct Sky {
    Ref<CloudManager> manager;
    std::vector<Cloud> clouds;
    bool animate = false;
    bool cloudsEnabled = false;
};
struct FloatingIsland {
    bool animate = false;
    bool transformPositionChanged = false;
};
constinit ProcessWide<Sky> theSky;
constinit ProcessWide<FloatingIsland> theFloatingIsland;
}

bool CloudManager::Animate() { return theSky.Get().animate; }
void CloudManager::SetAnimate(bool does) { theSky.Get().animate = does; }
bool CloudManager::CloudsEnabled() { return theSky.Get().cloudsEnabled; }
void CloudManager::SetCloudsEnabled(bool are) { theSky.Get().cloudsEnabled = are; }
const std::vector<Cloud> &CloudManager::CloudsToAnimate() { return theSky.Get().clouds; }

// Replaces the whole state, so clouds and switches left by an earlier manager are dropped.
void CloudManager::OnCreated() { theSky.Get() = {.manager = this}; }
// Only forgets the clouds; ResetClouds is what destroys their objects.
void CloudManager::ResetStatics() { theSky.Get() = {}; }

void CloudManager::PopulateClouds() {
    Sky &sky = theSky.Get();
    if (!sky.manager || !Norvex::ServiceRef<User>()->IsEOC())
        return;
    sky.clouds.clear();
    // The later clouds start in the upper right: of 10, those with i from 6 to 9.
    for (int32_t i = 0; i < sky.manager->numberOfClouds; ++i)
        sky.clouds.push_back(sky.manager->NewCloud(i > sky.manager->numberOfClouds / 2));
    sky.cloudsEnabled = true;
}

void CloudManager::ResetClouds() {
    Sky &sky = theSky.Get();
    for (; !sky.clouds.empty(); sky.clouds.pop_back()) {
        if (sky.clouds.back().Img)
            Destroy(sky.clouds.back().Img->Host());
    }
    // Clouds that are populated after this stay still until SetAnimate(true) is called again.
    sky.animate = sky.cloudsEnabled = false;
}

// The parent must have a RectTransform, as a failed cast to a reference throws. Positions run from
// minus half to plus half: a width of 800 gives x from -400 to 400.
Vector2 CloudManager::HalfOfSky() const { return dynamic_cast<RectTransform &>(*GetTransform()->Parent()).Size() / 2; }

Cloud CloudManager::NewCloud(bool startsUpperRight) const {
    RandomGenerator &random = SharedRandom();
    const Vector2 half = HalfOfSky();
    // With a reach of 400 the start lies between 0 and 400 for the upper right, otherwise between
    // -400 and 200.
    const auto startAlong = [&](float reach) {
        return startsUpperRight ? random.NextFloat(0, reach) : random.NextFloat(-reach, reach / 2);
    };
    const Cloud cloud{.Img = SceneObject::New<RectTransform>("RRCloud", GetTransform())->AddComponent<Image>(),
                      .InitialPosition = {startAlong(half.x), startAlong(half.y)},
                      .FinalPosition = {half.x, random.NextFloat(-half.y, half.y)},
                      .TravelTime = random.NextFloat(timeOfTravelMin, timeOfTravelMax)};
    // Restyle makes the rectangle square, so the sprite has to keep its own proportions inside it.
    cloud.Img->SetPreservesAspect(true);
    Restyle(cloud);
    return cloud;
}

// Puts the cloud at its InitialPosition, which therefore has to be set before the call.
void CloudManager::Restyle(const Cloud &cloud) const {
    RectTransform &rect = *cloud.Img->GetRectTransform();
    rect.SetSizeDelta(Vector2::One * SharedRandom().NextFloat(cloudMinMaxSize.x, cloudMinMaxSize.y));
    rect.SetAnchoredPosition(cloud.InitialPosition);
    cloud.Img->SetSprite(Norvex::DataExtension::Random(cloudList).Get());
}

void CloudManager::OnLateUpdate() {
    if (!Animate() || !CloudsEnabled())
        return;
    for (Cloud &cloud : theSky.Get().clouds) {
        if (cloud.Img)
            Drift(cloud);
    }
}

void CloudManager::Drift(Cloud &cloud) const {
    RectTransform &rect = *cloud.Img->GetRectTransform();
    cloud.CurrentTime += FrameTime::Delta();
    // This reads the position set in an earlier frame, so a cloud starts again in the frame after
    // its arrival.
    cloud.IsNotVisible = cloud.IsNotVisible || rect.AnchoredPosition().x >= cloud.FinalPosition.x;
    // If the sky had no width when the cloud was made, its end is at x = 0, and it stays there
    // instead of starting again in every frame.
    if (!cloud.IsNotVisible || rect.AnchoredPosition().x <= 0) {
        // Rounding must not leave the cloud just short of its end.
        const bool hasArrived = cloud.CurrentTime >= cloud.TravelTime;
        return rect.SetAnchoredPosition(
            hasArrived ? cloud.FinalPosition
                       : Math::Lerp(cloud.InitialPosition, cloud.FinalPosition, cloud.CurrentTime / cloud.TravelTime));
    }
    // Only the start is drawn anew. FinalPosition and TravelTime remain those from NewCloud.
    const Vector2 half = HalfOfSky();
    cloud.InitialPosition = {-half.x, SharedRandom().NextFloat(-half.y, half.y)};
    cloud.CurrentTime = 0;
    cloud.IsNotVisible = false;
    Restyle(cloud);
}

// --- Floating islands ---

bool SimpleFloatAnimation::Animate() { return theFloatingIsland.Get().animate; }
void SimpleFloatAnimation::SetAnimate(bool does) { theFloatingIsland.Get().animate = does; }
bool SimpleFloatAnimation::TransformPositionChanged() { return theFloatingIsland.Get().transformPositionChanged; }
void SimpleFloatAnimation::SetTransformPositionChanged(bool has) {
    theFloatingIsland.Get().transformPositionChanged = has;
}

void SimpleFloatAnimation::OnStart() {
    // Undoes a SetAnimate(true) that came before the start.
    SetAnimate(false);
    SetIslandTransforms();
}

void SimpleFloatAnimation::SetIslandTransforms() {
    // With a positive speed this becomes the lowest point of the movement, even if the island is
    // halfway up when this is called.
    islandPosition = GetTransform()->Position();
    SetTransformPositionChanged(false);
}

void SimpleFloatAnimation::OnLateUpdate() {
    if (!Animate() || distance <= 0)
        return;
    // Whoever moves the island has to set this flag, or the next line puts it back above its old
    // position.
    if (TransformPositionChanged())
        SetIslandTransforms();
    // With speed 2 and distance 3 the island is 6 units up after 3 seconds and down again after 6.
    // The phase depends on the time since the start, so an island that is switched on late may
    // begin partway up.
    GetTransform()->SetPosition(islandPosition +
                                Vector3::Up * (speed * Math::PingPong(FrameTime::SinceStart(), distance)));
}

void CloudManager::Describe(TypeDescription<CloudManager> type) {
    type.Base<Component>()
        .Fields<&CloudManager::cloudList, &CloudManager::timeOfTravelMin, &CloudManager::timeOfTravelMax,
                &CloudManager::numberOfClouds, &CloudManager::cloudMinMaxSize>();
}
void SimpleFloatAnimation::Describe(TypeDescription<SimpleFloatAnimation> type) {
    type.Base<Component>()
        .Fields<&SimpleFloatAnimation::speed, &SimpleFloatAnimation::distance>()
        .Methods<&SimpleFloatAnimation::SetIslandTransforms>();
}

DESCRIBED_TYPE(CloudManager, "Tarrowby.CloudManager")
DESCRIBED_TYPE(SimpleFloatAnimation, "Tarrowby.SimpleFloatAnimation")

}
