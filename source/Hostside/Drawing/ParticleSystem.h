#pragma once

#include "Foundation/Curve.h"
#include "Foundation/Random.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Drawing/Sprite.h"

#include <optional>
#include <vector>

namespace Hostside {

// A number that each new particle gets: a fixed one, or a random one between two. Files write it as a number or a pair.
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

struct ParticleBurst {
    float time = 0;
    ParticleValue count = 10;
    // How many times the burst is emitted, and how many seconds apart. With 0 cycles it is repeated for ever.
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

    // These also play or pause the systems below the object, unless withChildren is false. After a pause, Play
    // continues.
    void Play(bool withChildren = true);
    void Pause(bool withChildren = true);
    // With StopEmittingAndClear, living particles vanish at once. Otherwise they live to their end.
    void Stop(bool withChildren = true, StopMode mode = StopMode::StopEmitting);
    void Clear(bool withChildren = true);
    void Emit(int count);
    // Advances the system by this many seconds at once.
    void Simulate(float seconds);
    // Systems with the same seed and settings emit the same particles. Without a seed each system has its own.
    void SetRandomSeed(int32_t seed);

    bool IsPlaying() const { return isPlaying; }
    bool IsPaused() const { return isPaused; }
    // Whether no more particles will be emitted, and none is left.
    bool IsStopped() const { return !isPlaying && particles.empty(); }
    bool IsEmitting() const { return isPlaying && !isExhausted; }
    int ParticleCount() const { return int(particles.size()); }
    // Raised with the end of the last particle, when the system has ended by itself or after Stop.
    Signal<ParticleSystem> OnStopped;

    // The settings that designers make. Code may change them at any time; changes only affect new particles.
    struct Settings {
        Ref<Hostside::Sprite> sprite;
        // In seconds. After this time a looping system starts again.
        float duration = 1;
        bool loops = false;
        // Whether the system plays whenever it is enabled.
        bool playsByItself = true;
        float startDelay = 0;
        int maxParticles = 1000;

        // How many particles are emitted each second.
        ParticleValue rate = 0;
        std::vector<ParticleBurst> bursts;

        ParticleValue lifetime = 1;
        ParticleValue speed = 1;
        // The width, in units.
        ParticleValue size = 0.25f;
        // The angle at the start in degrees, and its change in degrees a second.
        ParticleValue rotation = 0;
        ParticleValue spin = 0;
        // Each particle gets a colour anywhere between the two.
        Color color = Color::White;
        Color otherColor = Color::White;
        // 1 is a downward acceleration of 9.81 units per second squared.
        ParticleValue gravity = 0;
        // How much of the speed is lost each second, from 0 to 1.
        float drag = 0;

        // Factors for each particle's size and colour, over its lifetime.
        AnimationCurve sizeOverLifetime;
        Gradient colorOverLifetime;

        ParticleShape shape = ParticleShape::Cone;
        // The radius of a circle or cone. Boxes have a size.
        float radius = 0.1f;
        // How far a cone opens to each side, in degrees.
        float angle = 25;
        Vector2 boxSize = Vector2::One;

        // Whether particles stay where they are when the object moves.
        bool usesWorldSpace = false;
        // Whether the system runs in real time, even while the game stands still.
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
    // True if its canvas is an overlay.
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
    // The time in the current round; below 0 before the system begins.
    float time = 0;
    // How much of the next particle has come due, from 0 to 1.
    float owed = 0;
    bool isPlaying = false;
    bool isPaused = false;
    // Whether a system that doesn't loop has emitted all its particles.
    bool isExhausted = false;
    // Whether OnStopped is still to be raised.
    bool owesEnd = false;
    // A generator of its own, so that effects never change the game's random draws.
    RandomGenerator random;
    std::optional<int32_t> randomSeed;

    std::vector<Vertex> corners;
};

}

using namespace Hostside;
