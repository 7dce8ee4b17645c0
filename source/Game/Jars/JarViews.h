#pragma once

#include "Game/Jars/JarDefinition.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class RewardHolderView;
class ZivozirJarPombleModel;

// Shows a jar or an empty place.
class JarView final : public Component {
public:
    // Shows the jar with this many pieces, or an empty place if jar is null.
    void Show(const JarDefinition *jar, int32_t pieces);
    void Show(const JarDefinition *jar) { Show(jar, jar ? jar->collected : 0); }
    // Counts the jar up from the pieces that the player has seen to those that it holds now.
    Routine Fill(std::shared_ptr<JarDefinition> jar);
    // Plays the clip and returns its length in seconds, or 0 if there is no such clip.
    float Play(std::string_view clip);

    static void Describe(TypeDescription<JarView> type);

private:
    // The colour of a jar for pieces of this variant.
    struct Tint {
        std::string variant;
        Color color;
        static void Describe(TypeDescription<Tint> type);
    };

    void ShowPieces(int32_t pieces, int32_t amount);
    void ShowPicture(Sprite *sprite);

    Ref<SceneObject> jar;
    // The contents, which rise from the bottom of the jar.
    Ref<Image> filling;
    Ref<Image> picture;
    // The pieces in the jar, such as "3/10". May be null.
    Ref<Label> count;
    std::vector<Tint> tints;
    float secondsToFill = 0.6f;
};

// A shelf of the cabinet: its full jars, and what it pays.
class JarShelfView final : public Component {
public:
    // shelf is counted from 0 in the current cabinet.
    void Show(const ZivozirJarPombleModel &model, int32_t shelf);

    static void Describe(TypeDescription<JarShelfView> type);

private:
    std::vector<Ref<JarView>> jars;
    std::vector<Ref<RewardHolderView>> rewards;
    // Shown when all jars of the shelf are full.
    Ref<SceneObject> tick;
};

}
