/*
 * Runs an effect made of many short-lived sprites: it emits them, moves them and draws them as
 * quads. Each update calls Advance, which first moves the living particles and then emits those
 * that come due, from the steady rate and from bursts. Both ways end in Emit, which keeps to the
 * limit and lets EmitOne choose each particle's values. All random values come from the system's
 * own generator, so the order of the draws decides what a seed produces. Play, Stop and Emit only
 * set state or add particles; the end is noticed and reported in OnUpdate.
 */
#include "Hostside/Drawing/ParticleSystem.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

static constexpr float earthGravity = 9.81f;

// Takes a plain number as a constant, and a list only if it has exactly two entries, the smaller
// end first by convention of the fields.
ParticleValue ParticleValue::FromValue(const Value &value) {
    if (!value.IsList())
        return Convert<float>(value);
    const List pair = value.AsList();
    if (pair.Count() != 2)
        throw FormatError("Expected a number or a pair of them");
    return {Convert<float>(pair[0]), Convert<float>(pair[1])};
}

// A pair with equal ends is written as one number, so {2, 2} becomes 2, which reads back as an
// equal value.
Value ParticleValue::ToValue() const { return IsConstant() ? Value(min) : Value(List{min, max}); }

DESCRIBED_ENUM(ParticleShape, "Hostside.ParticleShape", {"Circle", ParticleShape::Circle},
               {"Cone", ParticleShape::Cone}, {"Box", ParticleShape::Box})

void ParticleBurst::Describe(TypeDescription<ParticleBurst> type) {
    type.Fields<&ParticleBurst::time, &ParticleBurst::count, &ParticleBurst::cycles, &ParticleBurst::interval>();
}

void ParticleSystem::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::sprite, &Settings::duration, &Settings::loops, &Settings::playsByItself,
                &Settings::startDelay, &Settings::maxParticles, &Settings::rate, &Settings::bursts, &Settings::lifetime,
                &Settings::speed, &Settings::size, &Settings::rotation, &Settings::spin, &Settings::color,
                &Settings::otherColor, &Settings::gravity, &Settings::drag, &Settings::sizeOverLifetime,
                &Settings::colorOverLifetime, &Settings::shape, &Settings::radius, &Settings::angle, &Settings::boxSize,
                &Settings::usesWorldSpace, &Settings::usesUnscaledTime>();
}

void ParticleSystem::Describe(TypeDescription<ParticleSystem> type) {
    type.Base<Renderer>().Fields<&ParticleSystem::settings>();
}
DESCRIBED_TYPE(ParticleSystem, "Hostside.ParticleSystem")

// --- Playing ---

template <typename F>
void ParticleSystem::ForEach(bool withChildren, F &&action) {
    if (!withChildren)
        return action(*this);
    for (ParticleSystem *system : GetComponentsInChildren<ParticleSystem>())
        action(*system);
}

// Seeds the generator again at every enabling, so a system with a fixed seed repeats the same
// effect each time.
void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    random.Seed(randomSeed.value_or(int32_t(InstanceId())));
    if (settings.playsByItself)
        Play(false);
}

void ParticleSystem::SetRandomSeed(int32_t seed) {
    randomSeed = seed;
    random.Seed(seed);
}

void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    particles.clear();
    // With owesEnd cleared, a system that is disabled halfway never raises OnStopped for that run.
    isPlaying = owesEnd = false;
}

void ParticleSystem::Play(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem &system) {
        system.isPaused = false;
        // A system that still emits only loses its pause and keeps its time. Any other begins a
        // new round, while particles left from the last one live on.
        if (system.IsEmitting())
            return;
        system.isPlaying = system.owesEnd = true;
        system.isExhausted = false;
        system.time = -system.settings.startDelay;
        system.owed = 0;
    });
}

void ParticleSystem::Pause(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem &system) { system.isPaused = true; });
}

// Leaves owesEnd as it is, so OnUpdate goes on moving the remaining particles and raises OnStopped
// once none is left. The pause has to end too, or OnUpdate would return early and they would hang
// in the air.
void ParticleSystem::Stop(bool withChildren, StopMode mode) {
    ForEach(withChildren, [mode](ParticleSystem &system) {
        system.isPlaying = system.isPaused = false;
        if (mode == StopMode::StopEmittingAndClear)
            system.particles.clear();
    });
}

void ParticleSystem::Clear(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem &system) { system.particles.clear(); });
}

void ParticleSystem::OnUpdate() {
    // Asks for owesEnd and not isPlaying, since particles must also move after Stop, or when Emit
    // was called on a system that doesn't play.
    if (!owesEnd || isPaused)
        return;
    Advance(settings.usesUnscaledTime ? FrameTime::UnscaledDelta() : FrameTime::Delta());
    if (IsEmitting() || !particles.empty())
        return;
    // The flags are cleared before the signal, so that a listener can call Play without having its
    // new start undone.
    isPlaying = owesEnd = false;
    OnStopped.Raise();
}

// Goes in steps of at most 1/30 second, so that motion and emission mix much as in normal frames:
// 0.05 seconds become a step of 0.033 and one of 0.017. It ignores a pause and doesn't raise
// OnStopped.
void ParticleSystem::Simulate(float seconds) {
    constexpr float step = 1 / 30.0f;
    for (; seconds > 0; seconds -= step)
        Advance(std::min(seconds, step));
}

void ParticleSystem::Advance(float seconds) {
    // Moving comes first, so particles emitted below don't age in the step that creates them.
    Move(seconds);
    const float duration = std::max(settings.duration, 0.01f);
    // Splits the time where a round ends. With a duration of 1, a time of 0.9 and 0.3 seconds to
    // go, a looping system emits for 0.9 to 1, then for 0 to 0.2.
    for (float left = seconds; IsEmitting() && left > 0;) {
        const float step = std::min(left, duration - time);
        // Time below 0 is the start delay and emits nothing: a step from -0.1 to 0.2 counts only
        // from 0.
        EmitDuring(std::max(time, 0.0f), time + step);
        time += step;
        left -= step;
        if (time < duration)
            break;
        time = 0;
        isExhausted = !settings.loops;
    }
}

// --- Particles ---

void ParticleSystem::EmitDuring(float from, float to) {
    if (to <= from)
        return;
    // The fraction is carried over, or low rates would never emit at high frame rates. At 10 a
    // second, 0.25 seconds give 2.5: two particles now, and 0.5 stays owed.
    owed += Pick(settings.rate) * (to - from);
    const int due = int(owed);
    owed -= float(due);
    Emit(due);
    for (const ParticleBurst &burst : settings.bursts) {
        const float interval = std::max(burst.interval, 0.001f);
        // The first of the burst's cycles that begins after `from`.
        int cycle = std::max(int(std::ceil((from - burst.time) / interval)), 0);
        // The start of the span counts and its end doesn't, so a burst on the border of two steps
        // is emitted once. With time 0 and interval 0.5, the span from 0.4 to 1.1 begins at cycle
        // 1 and emits at 0.5 and 1.
        for (; (burst.cycles <= 0 || cycle < burst.cycles) && burst.time + float(cycle) * interval < to; ++cycle)
            Emit(int(std::lround(Pick(burst.count))));
    }
}

void ParticleSystem::Emit(int count) {
    // Makes OnUpdate run for particles emitted by hand. Those above the limit are dropped, not
    // emitted later.
    owesEnd |= count > 0;
    for (int i = 0; i < count && ParticleCount() < settings.maxParticles; ++i)
        EmitOne();
}

void ParticleSystem::EmitOne() {
    Vector3 position;
    Vector3 direction = Vector3::Up;
    if (settings.shape == ParticleShape::Box) {
        position = Vector2(random.NextFloat(-0.5f, 0.5f), random.NextFloat(-0.5f, 0.5f)) * settings.boxSize;
    } else {
        const bool isCone = settings.shape == ParticleShape::Cone;
        const float spread = isCone ? settings.angle : 180;
        // The angle is drawn to both sides of up, so 25 degrees open a fan of 50, and 180 cover
        // the full circle.
        direction = Quaternion::Euler(0, 0, random.NextFloat(-spread, spread)) * Vector3::Up;
        // The root spreads a circle's particles evenly over its area: a quarter of the draws land
        // within half the radius, which holds a quarter of the area.
        const float distance = settings.radius * std::sqrt(random.NextFloat());
        position = isCone ? Vector3::Right * random.NextFloat(-distance, distance) : direction * distance;
    }

    Vector3 velocity = direction * Pick(settings.speed);
    float size = Pick(settings.size);
    // In world space the object's transform is applied once, at birth, so later movements of the
    // object leave the particle alone. Draw then uses no transform, which is why the size is
    // scaled here as well.
    if (settings.usesWorldSpace) {
        const Matrix4x4 &world = GetTransform()->LocalToWorld();
        position = world.MultiplyPoint(position);
        velocity = world.MultiplyVector(velocity);
        size *= world.MultiplyVector(Vector3::Right).Magnitude();
    }
    // The lifetime stays above 0 because Draw divides by it.
    particles.push_back({position, velocity, Math::Lerp(settings.color, settings.otherColor, random.NextFloat()), size,
                         Pick(settings.rotation), Pick(settings.spin), Pick(settings.gravity), 0,
                         std::max(Pick(settings.lifetime), 0.001f)});
}

void ParticleSystem::Move(float seconds) {
    if (particles.empty())
        return;
    // Gravity pulls down in the world, so for particles in the object's own space its rotation is
    // undone first.
    const Quaternion toOwnSpace = settings.usesWorldSpace ? Quaternion::Identity : GetTransform()->Rotation().Inverse();
    const Vector3 fall = toOwnSpace * Vector3::Down * (earthGravity * seconds);
    // The power makes drag independent of the frame rate: with 0.75, two half seconds keep 0.5
    // each, and so 0.25 over the whole second.
    const float slowing = std::pow(1 - Math::Clamp01(settings.drag), seconds);
    for (Particle &particle : particles) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + fall * particle.gravity) * slowing;
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
    }
    std::erase_if(particles, [](const Particle &particle) { return particle.age >= particle.lifetime; });
}

// --- Drawing ---

Bounds ParticleSystem::LocalBounds() const {
    if (particles.empty())
        return {};
    const Matrix4x4 toLocal = settings.usesWorldSpace ? GetTransform()->WorldToLocal() : Matrix4x4::Identity;
    // Begins at a particle, so that the box doesn't include the object's origin when all particles
    // are far from it.
    Foundation::Bounds bounds{toLocal.MultiplyPoint(particles.front().position), {}};
    for (const Particle &particle : particles)
        bounds.Encapsulate({toLocal.MultiplyPoint(particle.position), Vector3::One * (particle.size / 2)});
    return bounds;
}

bool ParticleSystem::IsOverlay() const {
    const Canvas *canvas = particles.empty() ? nullptr : Canvas::Of(*this);
    return canvas && canvas->Mode() != CanvasMode::World && !canvas->WorldCamera();
}

void ParticleSystem::Draw(Batch &batch, const Camera *camera) {
    Texture *texture = settings.sprite ? settings.sprite->Texture() : nullptr;
    const Rect uv = settings.sprite ? settings.sprite->TextureArea() : Rect(0, 0, 1, 1);
    const Matrix4x4 &world = settings.usesWorldSpace ? Matrix4x4::Identity : GetTransform()->LocalToWorld();
    // This is 1 in world space, where the sizes already contain the object's scale.
    const float scale = world.MultiplyVector(Vector3::Right).Magnitude();
    const Rect shape = settings.sprite ? settings.sprite->Rect() : Rect(0, 0, 1, 1);
    const float heightPerWidth = shape.height / shape.width;
    // Particles face the camera.
    const Vector3 right = camera ? camera->GetTransform()->Right() : Vector3::Right;
    const Vector3 up = camera ? camera->GetTransform()->Up() : Vector3::Up;

    corners.clear();
    for (const Particle &particle : particles) {
        const float age = particle.age / particle.lifetime;
        const float growth = settings.sizeOverLifetime.IsEmpty() ? 1 : settings.sizeOverLifetime.Evaluate(age);
        const float half = particle.size * scale * growth / 2;
        const float angle = particle.rotation * Math::RadiansPerDegree;
        // Turns the camera's axes by the particle's angle: at 90 degrees, sideways points up and
        // upwards points left.
        const Vector3 sideways = (right * std::cos(angle) + up * std::sin(angle)) * half;
        const Vector3 upwards = (up * std::cos(angle) - right * std::sin(angle)) * half * heightPerWidth;
        const Vector3 center = world.MultiplyPoint(particle.position);
        const Color32 color = Color(particle.color) * settings.colorOverLifetime.Evaluate(age);
        // Four corners for each particle, round the quad from the lower left: upper left, upper
        // right, lower right.
        corners.push_back({center - sideways - upwards, {uv.x, uv.y}, color, {0, 0}});
        corners.push_back({center - sideways + upwards, {uv.x, uv.YMax()}, color, {0, 1}});
        corners.push_back({center + sideways + upwards, {uv.XMax(), uv.YMax()}, color, {1, 1}});
        corners.push_back({center + sideways - upwards, {uv.XMax(), uv.y}, color, {1, 0}});
    }
    batch.DrawQuads(PaintWith(texture), corners);
}

}
