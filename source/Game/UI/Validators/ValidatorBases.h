#pragma once

#include "Engine/Utilities/Comparison.h"
#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// Judges a model, which may be none.
template <typename Model>
using AbstractModelValidator = Norvex::DataAssetValidator<Model *>;
using StringValidator = Norvex::DataAssetValidator<std::string>;

// With the context where the validator takes one.
bool AskWithContext(Norvex::AssetValidator &validator, const Norvex::IContext *context);

// Why the map is entered, as the object of a GenericContext.
struct MapEntryState {
    static constexpr std::string_view FIRST_RUN = "firstRun";
    static constexpr std::string_view AFTER_WINNING_LEVEL = "afterWinningLevel";

    static bool IsFirstRun(const Norvex::IContext *context);
};

// Has something to do once, when the app is initialised.
class InitializedValidator : public Norvex::ContextualAssetValidator {
public:
    static void Describe(TypeDescription<InitializedValidator> type);

protected:
    void OnEnabled() override;
    virtual void Initialize() {}
};
// Those that listen on the bus from then on.
using InitializedSequencedPopupValidator = InitializedValidator;

// Holds once for each return to the map: when it has, it fails until the next level is loaded.
class MapSequencedPopupValidator : public InitializedSequencedPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &) override { return !std::exchange(shownSinceLevelPlayed, true); }

    static void Describe(TypeDescription<MapSequencedPopupValidator> type);

protected:
    void Initialize() override;

private:
    void OnLevelLoadComplete() { shownSinceLevelPlayed = false; }

    bool shownSinceLevelPlayed = false;
};

// With "oneTimeRunOnly" it holds once, and only before the first level since the start. Without, it always does.
class RunOnceValidator : public InitializedSequencedPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &) override {
        return !(std::exchange(alreadyRun, true) && oneTimeRunOnly);
    }

    static void Describe(TypeDescription<RunOnceValidator> type);

protected:
    void Initialize() override;

private:
    void OnLevelLoadComplete() { alreadyRun = true; }

    bool oneTimeRunOnly = false;
    bool alreadyRun = false;
};

// Compares a number of the game with the designer's.
class IntCompareValidator : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &) override { return Compare(CompareTo(), op, compareValue); }

    static void Describe(TypeDescription<IntCompareValidator> type);

protected:
    // The left side.
    virtual int32_t CompareTo() const = 0;

private:
    int32_t compareValue = 0;
    Norvex::ComparisonOperator op = Norvex::ComparisonOperator::Equals;
};

}
