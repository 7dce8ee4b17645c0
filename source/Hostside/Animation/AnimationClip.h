#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"
#include "Hostside/Animation/Eases.h"

#include <array>
#include <set>
#include <string>
#include <vector>

namespace Hostside {

class Sprite;

// A value that is animated: a number, or the components of a vector, colour or rotation.
using Numbers = std::array<float, 4>;

// How one member of one object changes over the time of a clip.
struct ClipTrack {
    struct Key {
        float time = 0;
        EaseKind ease = EaseKind::Smooth;
        Numbers value{};
        // The change per second at this key, for smooth movement from key to key.
        Numbers slope{};
        Ref<Sprite> sprite;
    };

    // The value between the two keys around the time. Before the first key and after the last one, it is the value of
    // that key.
    Numbers ValueAt(float time) const;
    // The last key up to this time, for values that can't change gradually, such as sprites.
    const Key &KeyAt(float time) const;

    // The path of names from the animated object; empty for the object itself.
    std::string object;
    std::string member;
    // How many numbers each value has; 0 for a sprite.
    int count = 0;
    std::vector<Key> keys;

private:
    size_t KeyAfter(float time) const;
};

// A moment at which a clip calls a method on every component of the animated object that has it. The method takes
// nothing, one of the values below, or the whole ClipCall.
struct ClipCall {
    float time = 0;
    std::string method;
    int number = 0;
    float amount = 0;
    std::string text;
    Ref<Object> object;

    static void Describe(TypeDescription<ClipCall> type);
};

// What a clip does after its end. Default leaves the choice to the component that plays the clip; if that has none
// either, it means Once. The numbers must not change, since they are stored in files.
enum class ClipWrap { Default = 0, Once = 1, Loop = 2, PingPong = 4, Hold = 8 };

struct ClipTracks : std::vector<ClipTrack> {
    // The tracks as they are written in the file.
    Value source;
};

// A piece of animation that designers write by keys:
//
//     {
//         "type": "AnimationClip", "length": 0.6, "wrap": "Loop",
//         "animate": {
//             ".": { "alpha": { "0": 0, "0.2": 1 } },
//             "Icon/Star": {
//                 "scale": { "0": 0.5, "0.3 OutBack": 1.2, "0.6": 1 },
//                 "position.y": { "0": 0, "0.3": 1.5, "0.6": 0 },
//                 "rotation": { "0": 0, "0.6 Linear": 360 },
//                 "SpriteRenderer.color": { "0": "white", "0.6": "#FFD040" },
//                 "sprite": { "0": "stars/grey", "0.5": "stars/gold" }
//             }
//         },
//         "calls": [{ "at": 0.6, "call": "OnLanded", "int": 2 }]
//     }
//
// - Objects are paths of names from the animated one, which is ".".
// - Members are "position", "rotation" (in degrees) and "scale" relative to the parent, "active", and every described
//   field or property of a component: of the first one that has it, or of the class that is named before it. ".x" and
//   the like mean one component. One number stands for all components, in a rotation for the turn about z.
// - Keys are times in seconds. The way to a key is smooth, or has the ease that is written after the time.
// - Without a length the clip ends with its last key or call. A clip with nothing but a length is a pause.
class AnimationClip final : public DataAsset {
public:
    float Length() const { return length; }
    ClipWrap Wrap() const { return wrap; }
    void SetWrap(ClipWrap newWrap) { wrap = newWrap; }
    bool IsLooping() const { return Loops(wrap); }
    static bool Loops(ClipWrap wrap) { return wrap == ClipWrap::Loop || wrap == ClipWrap::PingPong; }
    // The time within the clip after `time` seconds of playing.
    float TimeWithin(double time, ClipWrap wrap) const;

    const std::vector<ClipTrack> &Tracks() const { return tracks; }
    // In the order of time.
    const std::vector<ClipCall> &Calls() const { return calls; }

    // Warns of each problem only once, since many objects play the same clip.
    void Warn(const std::string &problem) const;

    static void Describe(TypeDescription<AnimationClip> type);

protected:
    void OnLoaded() override;

private:
    float length = 0;
    ClipWrap wrap = ClipWrap::Default;
    ClipTracks tracks;
    std::vector<ClipCall> calls;
    mutable std::set<std::string> toldProblems;
};

}

template <>
struct Foundation::Detail::FieldKind<Hostside::ClipTracks> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get();
};

using namespace Hostside;
