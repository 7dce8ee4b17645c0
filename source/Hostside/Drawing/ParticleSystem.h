#pragma once

#include "Foundation/Curve.h"
#include "Foundation/Random.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Drawing/Sprite.h"

#include <optional>
#include <vector>

namespace Hostside {

// A number for each new particle: always the same, or anywhere between two. Files write it as a number or a pair.
struct ParticleValue {
    float min = 0;
    float max = 0;

    constexpr ParticleValue() = default;
    constexpr ParticleValue(float constant) : min(constant), max(constant) {}
    constexpr ParticleValue(float min, float max) : min(min), max(max) {}

    bool IsConstant() const { return min == max; }

    static ParticleValue FromValue(const Value &value);
    Value ToValue() const;
    bool operator==(const ParticleValue &) const = default;
};

// Particles that come all at once.
struct ParticleBurst {
    float time = 0;
    ParticleValue count = 10;
    // How often, and how many seconds apart. 0 goes on for ever.
    int cycles = 1;
    float interval = 0.01f;

    static void Describe(TypeDescription<ParticleBurst> type);
};

// Where particles begin and where they fly to: away from the middle of a circle, upwards out of a cone or a box.
enum class ParticleShape { Circle, Cone, Box };

// Many small sprites that fly out of one place: sparks, crumbs, smoke. It also draws them.
class ParticleSystem final : public Renderer {
public:
    enum class StopMode { StopEmitting, StopEmittingAndClear };

    // With the systems below its object, unless told otherwise. Playing goes on after a pause.
    void Play(bool withChildren = true);
    void Pause(bool withChildren = true);
    // The living particles finish, or vanish at once.
    void Stop(bool withChildren = true, StopMode mode = StopMode::StopEmitting);
    void Clear(bool withChildren = true);
    void Emit(int count);
    // Plays so many seconds at once.
    void Simulate(float seconds);
    // Systems with the same seed and settings emit the same particles. Otherwise each has its own.
    void SetRandomSeed(int32_t seed);

    bool IsPlaying() const { return isPlaying; }
    bool IsPaused() const { return isPaused; }
    // No more particles will come, and none is left.
    bool IsStopped() const { return !isPlaying && particles.empty(); }
    bool IsEmitting() const { return isPlaying && !isExhausted; }
    int ParticleCount() const { return int(particles.size()); }
    // It has come to an end with its last particle, by itself or after Stop.
    Signal<ParticleSystem> OnStopped;

    // What designers set. Callers may change it at any time; it holds for new particles.
    struct Settings {
        Ref<Hostside::Sprite> sprite;
        // In seconds; a looping one begins anew.
        float duration = 1;
        bool loops = false;
        // Whenever it is enabled.
        bool playsByItself = true;
        float startDelay = 0;
        int maxParticles = 1000;

        // A second.
        ParticleValue rate = 0;
        std::vector<ParticleBurst> bursts;

        ParticleValue lifetime = 1;
        ParticleValue speed = 1;
        // The width, in units.
        ParticleValue size = 0.25f;
        // In degrees, and degrees a second.
        ParticleValue rotation = 0;
        ParticleValue spin = 0;
        // Anywhere between the two colours.
        Color color = Color::White;
        Color otherColor = Color::White;
        // Times 9.81 units a second each second, downwards.
        ParticleValue gravity = 0;
        // How much of the speed is lost each second, from 0 to 1.
        float drag = 0;

        // Over the lifetime, multiplied with the values of the start.
        AnimationCurve sizeOverLifetime;
        Gradient colorOverLifetime;

        ParticleShape shape = ParticleShape::Cone;
        // Of circles and cones. Boxes have a size.
        float radius = 0.1f;
        // How far a cone opens to each side, in degrees.
        float angle = 25;
        Vector2 boxSize = Vector2::One;

        // Particles stay where they are when the object moves.
        bool usesWorldSpace = false;
        // In real time, also while the game stands still.
        bool usesUnscaledTime = false;

        static void Describe(TypeDescription<Settings> type);
    };
    Settings &Main() { return settings; }
    const Settings &Main() const { return settings; }

    Foundation::Bounds LocalBounds() const override;

    static void Describe(TypeDescription<ParticleSystem> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    // Below a canvas that no camera shows.
    bool IsOverlay() const override;
    bool IsInView(const Camera &) const override { return !particles.empty(); }
    void Draw(Batch &batch, const Camera *camera) override;

private:
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        Color32 color;
        float size;
        float rotation;
        float spin;
        float gravity;
        float age;
        float lifetime;
    };

    void OnUpdate() override;
    void Advance(float seconds);
    void EmitDuring(float from, float to);
    void EmitOne();
    void Move(float seconds);
    float Pick(const ParticleValue &value) { return random.NextFloat(value.min, value.max); }
    template <typename F>
    void ForEach(bool withChildren, F &&action);

    Settings settings;
    std::vector<Particle> particles;
    // In the present round; below 0 before it begins.
    float time = 0;
    // The part of the next particle that has come due.
    float owed = 0;
    bool isPlaying = false;
    bool isPaused = false;
    // All that one round emits has come.
    bool isExhausted = false;
    // Its end has not been told yet.
    bool owesEnd = false;
    // Of its own: what is seen never changes what the game draws.
    RandomGenerator random;
    std::optional<int32_t> randomSeed;

    std::vector<Vertex> corners;
};

}

using namespace Hostside;
