#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include "Hostside/Scene/Component.h"

namespace Hostside {
class Selectable;
}

namespace Tarrowby {

struct DebugRow::State {
    // Reads the value and shows it. Returns false if there is no value.
    std::function<bool()> read;
    std::function<bool()> usable;
    std::function<Color()> color;
    ReadAgain reads = ReadAgain::Never;

    // The row's control, and the object that holds the control and its caption.
    Ref<SceneObject> control;
    Ref<SceneObject> line;
    bool hasValue = false;
    bool mayBeUsed = true;
    // Whether the row can only be read.
    bool isFixed = false;
    // The most characters that can be typed; 0 is any number.
    int limit = 0;
    // The text that was last read or typed.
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

// Keeps the rows of a tool up to date. Added to the tool's root, and to each part that can be rebuilt alone.
class DebugFormRows final : public Component {
public:
    struct Tool {
        Action rebuild;
        Action close;
        // Whether the tool has a layout. A row then uses the layout's object that has the row's name.
        bool hasLayout = false;
        bool isOnCanvas = false;
        // Whether the rows belong to a part that can be rebuilt alone.
        bool isPart = false;
    };

    Tool tool;

    // Returns the component on the root of the whole tool.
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

// Calls a function that needs a service or a model. Returns false if that is missing.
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
