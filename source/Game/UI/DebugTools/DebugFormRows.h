#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include "Hostside/Scene/Component.h"

namespace Hostside {
class Selectable;
}

namespace Tarrowby {

struct DebugRow::State {
    // Shows the value as it is now; false where there is none.
    std::function<bool()> read;
    std::function<bool()> usable;
    std::function<Color()> color;
    ReadAgain reads = ReadAgain::Never;

    // What is clicked or typed into, and all that stands beside it.
    Ref<SceneObject> control;
    Ref<SceneObject> line;
    bool hasValue = false;
    bool mayBeUsed = true;
    // It can only be read.
    bool isFixed = false;
    // The most characters that can be typed; 0 is any number.
    int limit = 0;
    // What was read or taken last.
    std::string shown;

    void Refresh();
    void Show(std::string_view text);
    void Show(const DebugPicture &picture) const;
    void ShowUsable() const;
    void ShowColor() const;
};

struct DebugPart::State {
    Ref<SceneObject> place;
    std::function<void(SceneObject &place)> build;
};

// On the root of a tool, and of each part of it that is built anew by itself: keeps its rows up to date.
class DebugFormRows final : public Component {
public:
    struct Tool {
        Action rebuild;
        Action close;
        // Rows bind the objects that it has by their names.
        bool hasLayout = false;
        bool isOnCanvas = false;
        // It belongs to the tool above.
        bool isPart = false;
    };

    Tool tool;

    // Those on the root of the whole tool.
    DebugFormRows &OfTool();
    void Add(std::shared_ptr<DebugRow::State> row) { rows.push_back(std::move(row)); }
    void AddPart(const DebugPart &part) { parts.push_back(part); }
    void Refresh();
    void Refresh(const std::vector<std::string> &names);
    void AddStep(ReadAgain when, Action step) { steps.push_back({when, std::move(step)}); }
    void AddEnd(Action action) { ends.push_back(std::move(action)); }

    static void Describe(TypeDescription<DebugFormRows> type);

protected:
    void OnEnabled() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    struct Step {
        ReadAgain when;
        Action action;
    };

    void OnUpdate() override;

    std::vector<std::shared_ptr<DebugRow::State>> rows;
    std::vector<DebugPart> parts;
    std::vector<Step> steps;
    std::vector<Action> ends;
    float secondsPassed = 0;
};

// Does what needs a service or a model that may be missing; false where it is.
template <typename F>
bool UnlessMissing(const F &function) {
    try {
        function();
        return true;
    } catch (const MissingReferenceError &) {
        return false;
    }
}

}
