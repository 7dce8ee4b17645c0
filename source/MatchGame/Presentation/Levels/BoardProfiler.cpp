/*
 * Plays boards from a list one at a time and measures the frame rate meanwhile. OnStart connects
 * the buttons and text fields, starts the sampling and loads the first board. Each load drops the
 * former board, then builds the new one with its own input proxy and swap gesture. A swap goes to
 * the simulator as input and is resolved as a turn, while the sampling goes on independently of
 * the board.
 */
#include "MatchGame/Presentation/Levels/BoardProfiler.h"

#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace MatchGame {

void BoardProfiler::OnStart() {
    const std::pair<Button *, void (BoardProfiler::*)()> buttons[] = {
        {resetButton.Get(), &BoardProfiler::Reset},
        {reloadButton.Get(), &BoardProfiler::Reload},
        {nextButton.Get(), &BoardProfiler::LoadNext},
        {previousButton.Get(), &BoardProfiler::LoadPrevious}};
    for (const auto &[button, action] : buttons) {
        // Each button is optional, as are the text fields and the caption.
        if (button)
            button->Clicked.Add(Delegate(this, action));
    }
    Edit(minimumFramerate, minFramerateField.Get());
    Edit(sampleSize, sampleSizeField.Get());
    Subscribe(Delegate(this, &BoardProfiler::Sample));
    Reload();
}

void BoardProfiler::OnDestroyed() {
    Unload();
    FrameProxy::OnDestroyed();
}

template <typename Number>
void BoardProfiler::Edit(Number &number, TextField *field) {
    if (!field)
        return;
    field->SetContentType(TextFieldContent::Integer);
    field->SetText(ToText(number));
    // Captures the number by reference, so it must live as long as the listener; both callers pass
    // fields of this object. Text that can't be parsed leaves the number as it was.
    field->ValueChanged.Add(Delegate<void(const std::string &)>(this, [&number](const std::string &text) {
        if (const std::optional<int32_t> typed = TryParse<int32_t>(text))
            number = static_cast<Number>(*typed);
    }));
}

// --- Boards ---

void BoardProfiler::LoadAt(int32_t index) {
    const auto count = static_cast<int32_t>(boardStates.size());
    if (count == 0)
        return;
    // The count is added because % keeps the sign in C++. With 4 boards, going back from 0 gives
    // (-1 + 4) % 4 = 3, and going on from 3 gives (4 + 4) % 4 = 0.
    boardIndex = (index + count) % count;
    if (boardStates[boardIndex])
        Load(*boardStates[boardIndex]);
}

void BoardProfiler::Load(const BoardStateDefinition &state) {
    Unload();
    BoardInit init;
    init.blockGoalSet = state.CreateBlockGoalSet();
    boardController = BoardController::Create(state, init, GetTransform());
    boardController->blockGoalViewSets = blockGoalViewSets;
    boardController->Part<TileSetController>().Sync();
    boardController->FinalizeBoard(true);
    boardController->InitializeBlockGoalViews();
    boardController->MountBoardView(*GetTransform());
    boardController->View().CenterAt(Vector3::Zero);

    inputProxy = FrameProxy::New("InputProxy", false);
    SwapBlocks::Options options;
    options.reqMagnitude = reqMagnitudeForSwap;
    // Looks up the current board at each call. Unload destroys the gesture before the board, so
    // the pointer is set whenever the gesture asks.
    options.predicate = [this](TileView &tile) { return boardController->Part<TileSetController>().Owns(tile); };
    gesture = std::make_unique<SwapBlocks>(cameraComponent.Get(), inputProxy.Get(),
                                           Delegate(this, &BoardProfiler::OnSwap), std::move(options));
}

void BoardProfiler::Unload() {
    // The gesture has a plain pointer to the proxy, and its predicate uses the board, so it must
    // go before both.
    gesture.reset();
    if (inputProxy)
        inputProxy->Dispose();
    boardController.reset();
}

void BoardProfiler::OnSwap(const DualVector2 &cells) {
    static constexpr std::string_view context = "BoardProfiler.Load()";
    // Must come before Resolve: if the turn ended within that call, disabling afterwards would
    // undo the callback's enabling and block the input.
    inputProxy->SetEnabled(false);
    boardController->GetSimulator().InjectInput<SwapInput>(context, cells);
    boardController->Resolve(context, {this, [this](bool) { inputProxy->SetEnabled(true); }});
}

// --- The frame rate ---

void BoardProfiler::Sample(float) {
    // Unscaled time keeps the rate true when the game runs slower or faster than real time.
    sampleDelta += FrameTime::UnscaledDelta();
    if (++sampleCount < sampleSize)
        return;
    // An average over the whole sample: 10 frames in 0.4 seconds give 25, which is a miss with a
    // minimum of 30. The slowest value is thus the lowest average, not that of a single frame.
    const float rate = static_cast<float>(sampleCount) / sampleDelta;
    slowestFrame = std::min(slowestFrame, rate);
    frameRateMissCount += rate < minimumFramerate;
    if (caption)
        caption->SetText(Format("\nTime: {0}\nMisses: {1}\nFramerate: {2} \nSlowest: {3}", FrameTime::SinceStart(),
                                frameRateMissCount, rate, slowestFrame));
    sampleCount = 0;
    sampleDelta = 0;
}

void BoardProfiler::Reset() {
    frameRateMissCount = sampleCount = 0;
    sampleDelta = 0;
    // Any measured rate is lower than infinity, so the next sample sets the slowest one.
    slowestFrame = std::numeric_limits<float>::infinity();
}

void BoardProfiler::Describe(TypeDescription<BoardProfiler> type) {
    type.Base<Component>()
        .Fields<&BoardProfiler::cameraComponent, &BoardProfiler::blockGoalViewSets, &BoardProfiler::caption,
                &BoardProfiler::sampleSize, &BoardProfiler::minimumFramerate, &BoardProfiler::reqMagnitudeForSwap,
                &BoardProfiler::minFramerateField, &BoardProfiler::sampleSizeField, &BoardProfiler::nextButton,
                &BoardProfiler::previousButton, &BoardProfiler::resetButton, &BoardProfiler::reloadButton,
                &BoardProfiler::boardStates>();
}
DESCRIBED_TYPE(BoardProfiler, "MatchGame.BoardProfiler")

}
