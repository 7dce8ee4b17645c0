#pragma once

#include "Engine/UI/Tutorials/CutoutScrim.h"

namespace Norvex {

// Lets several screens share one scrim, which is created when first needed. The functions below pass their calls on to
// it.
class CutoutScrimBinding final : public DataAsset {
public:
    bool HasInstance() const { return instance != nullptr; }
    CutoutScrim &Instance();

    template <typename... Arguments>
    void Show(Arguments &&...arguments) {
        Instance().Show(std::forward<Arguments>(arguments)...);
    }
    void Hide(Action onComplete = {}) { Instance().Hide(std::move(onComplete)); }
    template <typename... Arguments>
    auto AddCutout(Arguments &&...arguments) {
        return Instance().AddCutout(std::forward<Arguments>(arguments)...);
    }
    template <typename Leader>
    void RemoveCutout(Leader *leader) {
        Instance().RemoveCutout(leader);
    }
    void RemoveAllCutouts() { Instance().RemoveAllCutouts(); }

    // Designers can wire "Show", which takes sorting parameters, "Hide" and "RemoveAllCutouts".
    static void Describe(TypeDescription<CutoutScrimBinding> type);

private:
    void ShowWired(const CutoutScrim::SortingParameters &sorting) { Show(sorting); }
    void HideWired() { Hide(); }

    bool dontDestroyOnLoad = true;
    Ref<CutoutScrim> scrimTemplate;

    Ref<CutoutScrim> instance;
};

// While enabled, adds holes to a scrim. Doesn't show the scrim by itself: designers wire onEnable and onDisable to show
// and hide the scrim.
class CutoutSet final : public Component {
public:
    struct Cutout {
        Ref<Object> leader;
        EventList onClick;
        static void Describe(TypeDescription<Cutout> type);
    };

    static void Describe(TypeDescription<CutoutSet> type);

private:
    void OnEnabled() override;
    void OnDisabled() override;

    Ref<CutoutScrimBinding> cutoutScrim;
    std::vector<Cutout> cutouts;
    CutoutScrim::SortingParameters sortingParameters;
    CutoutScrim::SortParameterEvent onEnable;
    EventList onDisable;
};

}
