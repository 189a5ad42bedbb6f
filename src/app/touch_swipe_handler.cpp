/*
 * Turns the strokes of a single finger into direction names and runs the callbacks whose patterns
 * match the latest ones. CheckSwipePattern keeps where a touch began and passes its whole way to
 * Classify when it ends. Classify appends a name to the list, which a match or a long enough pause
 * empties again.
 */
#include "app/touch_swipe_handler.h"

#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/time.h"

void TouchSwipeHandler::AddPattern(Pattern pattern, std::function<void()> callback) {
    if (pattern.empty()) throw std::invalid_argument("a pattern of no strokes");
    if (!callback) throw std::invalid_argument("a pattern without a callback");
    patterns.push_back({std::move(pattern), std::move(callback)});
}

void TouchSwipeHandler::SetLeftAreaStartingX() { startLimit = 0.33f * 1080; }

void TouchSwipeHandler::CheckSwipePattern() {
    constexpr float longestPause = 0.35f;
    auto& touches = Input::Touches();
    if (touches.size() == 1) {
        cooldown = 0;
        auto& touch = touches.front();
        if (touch.phase == Touch::Phase::Began) start = touch.position;
        if (touch.phase == Touch::Phase::Ended) Classify(touch.position - start);
    } else if ((cooldown += Clock::unscaledDeltaTime) > longestPause) {
        directions.clear();
        cooldown = 0;
    }
    if (start.x >= startLimit) return;
    // The loop walks a copy, so a callback may add patterns meanwhile.
    for (auto& [pattern, callback] : std::vector(patterns)) {
        // Compared from the end: after UP, LEFT a pattern of LEFT alone matches too.
        if (directions.size() < pattern.size() || !std::equal(pattern.rbegin(), pattern.rend(), directions.rbegin()))
            continue;
        // Emptied before the callback, or the same strokes would match again in the next frame.
        directions.clear();
        callback();
    }
}

void TouchSwipeHandler::Classify(vec2 stroke) {
    float least = 0.33f * Screen::Size().y;
    bool level = std::abs(stroke.x) > std::abs(stroke.y);
    float length = level ? stroke.x : stroke.y;
    // Both axes are measured against the screen's height: at 1080, a stroke must exceed 356.4.
    if (std::abs(length) <= least) return;
    directions.push_back(level ? (length > 0 ? "RIGHT" : "LEFT") : (length > 0 ? "UP" : "DOWN"));
    size_t longest = 0;
    for (auto& known : patterns) longest = std::max(longest, known.pattern.size());
    if (directions.size() > longest) directions.erase(directions.begin());
}
