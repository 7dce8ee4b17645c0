#pragma once

#include "Engine/Utilities/Comparison.h"
#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// The base of validators for a model, which may be null.
template <typename Model>
using AbstractModelValidator = Norvex::DataAssetValidator<Model *>;
using StringValidator = Norvex::DataAssetValidator<std::string>;

// Whether the validator's condition holds. Passes the context on if the validator takes one.
bool AskWithContext(Norvex::AssetValidator &validator, const Norvex::IContext *context);

// The reasons for entering the map. Validators get the current one, if any, as the Object of their GenericContext.
struct MapEntryState {
    static constexpr std::string_view FIRST_RUN = "firstRun";
    static constexpr std::string_view AFTER_WINNING_LEVEL = "afterWinningLevel";

    static bool IsFirstRun(const Norvex::IContext *context);
};

// The base of validators that initialise themselves once, when the app is initialised.
class InitializedValidator : public Norvex::ContextualAssetValidator {
public:
    static void Describe(TypeDescription<InitializedValidator> type);

protected:
    void OnEnabled() override;
    virtual void Initialize() {}
};
using InitializedSequencedPopupValidator = InitializedValidator;

// Valid once, and again only after a level has been loaded or the player has returned after a break.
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

// With "oneTimeRunOnly", valid only once after the game starts or the player returns from a break, and only before the
// next level. Otherwise always valid.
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

// Compares a number from the game with a number that designers set.
class IntCompareValidator : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &) override { return Compare(CompareTo(), op, compareValue); }

    static void Describe(TypeDescription<IntCompareValidator> type);

protected:
    // The number from the game. It stands on the left side of the comparison.
    virtual int32_t CompareTo() const = 0;

private:
    int32_t compareValue = 0;
    Norvex::ComparisonOperator op = Norvex::ComparisonOperator::Equals;
};

}
