#pragma once

#include "Game/Jars/JarDefinition.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class RewardHolderView;
class ZivozirJarPombleModel;

// A place for a jar, with or without one.
class JarView final : public Component {
public:
    // None leaves the place empty.
    void Show(const JarDefinition *jar, int32_t pieces);
    void Show(const JarDefinition *jar) { Show(jar, jar ? jar->collected : 0); }
    // Counts up from what the player has seen to what there is.
    Routine Fill(std::shared_ptr<JarDefinition> jar);
    // How long that takes; 0 without such a clip.
    float Play(std::string_view clip);

    static void Describe(TypeDescription<JarView> type);

private:
    // What lies in a jar gives it its colour.
    struct Tint {
        std::string variant;
        Color color;
        static void Describe(TypeDescription<Tint> type);
    };

    void ShowPieces(int32_t pieces, int32_t amount);
    void ShowPicture(Sprite *sprite);

    Ref<SceneObject> jar;
    // Filled from below.
    Ref<Image> filling;
    Ref<Image> picture;
    // May be none.
    Ref<Label> count;
    std::vector<Tint> tints;
    float secondsToFill = 0.6f;
};

// A shelf of the cabinet: its full jars, and what it pays.
class JarShelfView final : public Component {
public:
    // Counted from 0 in the present cabinet.
    void Show(const ZivozirJarPombleModel &model, int32_t shelf);

    static void Describe(TypeDescription<JarShelfView> type);

private:
    std::vector<Ref<JarView>> jars;
    std::vector<Ref<RewardHolderView>> rewards;
    // It has been paid.
    Ref<SceneObject> tick;
};

}
