/*
 * Lets a figure of the city speak in bubbles, one at a time. Its endless task waits, checks that
 * its building is being looked at and spawns a bubble, which picks a line, rises, types it and
 * destroys itself. The shared reference to the latest bubble keeps other speakers waiting
 * meanwhile, and a bubble whose speaker is no longer heard goes at once.
 */
#include "city/chat_bubble.h"

#include "app/typewriter.h"
#include "city/city_stage.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/text/texts.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"

REFLECTION_TYPE(ChatBubble, Component, place, body, tail, chatBubbleLabel, textSpeed, lettersToShow)
REFLECTION_TYPE(TalkingDerav, Component, chatBubbleTemplate, offsetSpawn, placeTextKey, count,
                minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble, minSeconsDelayAChatBubble,
                maxSeconsDelayAChatBubble, buttonsWidth)

void ChatBubble::SpawnAnimationChatBubble(TalkingDerav& newSpeaker, const std::vector<ChatBubbleData>& lines,
                                          float destroyTime) {
    auto& chosen = Chance::Of(lines);
    // Numbers start at 1 and the upper bound is left out: a count of 7 asks for Range(1, 8) and
    // gives 1 to 7.
    auto line = Texts::Get("ChatBubbles", chosen.key + std::to_string(Chance::Range(1, chosen.count + 1)));
    latest = this;
    speaker = &newSpeaker;
    Tween::Scale(body, 1, 1).From(0).Ease(Ease::InOutElastic);
    // The lambda keeps its own copy of the line, since writing starts half a second later, when
    // this call has returned.
    Tween::MoveLocalY(body, 0, 0.5f).From(-140).OnComplete(this, [this, line] { StartTask(Write(line)); });
    Sequence(this).Wait(destroyTime).Append(Tween::Scale(body, 0, 0.2f).Ease(Ease::InOutBack)).Call(this, [this] {
        GetObject().Destroy();
    });
}

void ChatBubble::LateUpdate() {
    if (!speaker || !speaker->IsHeard()) return GetObject().Destroy();
    constexpr float margin = 24, corner = 70;
    vec2 point = speaker->BubblePlace();
    float half = place->Size().x / 2;
    float middle = std::clamp(point.x, margin + half, Screen::Size().x - margin - speaker->buttonsWidth - half);
    place->SetPosition(vec3(middle, point.y, 0));
    // With a bubble 300 wide, a screen of 1000 and 100 for the buttons, a speaker at 900 puts the
    // middle at 726; the tail would need 174 but stops at 80. The bubble must be at least 140
    // wide, or the bounds would cross, which clamp does not allow.
    tail->SetAnchoredPosition({std::clamp(point.x - middle, corner - half, half - corner), tail->AnchoredPosition().y});
}

Task<> ChatBubble::Write(std::string line) {
    for (int letters = lettersToShow; chatBubbleLabel->text != line; letters += lettersToShow) {
        chatBubbleLabel->text = TypedSoFar(line, size_t(letters));
        co_await Seconds(textSpeed);
    }
}

bool TalkingDerav::IsHeard() const {
    auto* stage = GetObject().GetInParents<CityStage>();
    return IsActive() && stage && stage->IsLookedAt();
}

vec2 TalkingDerav::BubblePlace() const { return Camera::Main()->ToScreen(GetTransform().ToWorld(offsetSpawn)); }

Task<> TalkingDerav::Talk() {
    std::vector<ChatBubbleData> lines{{"chat_bubble_gossip_", 7}};
    if (count > 0) lines.push_back({placeTextKey, count});
    while (true) {
        co_await Seconds(Chance::Range(minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble));
        // Nobody talks while a new building is admired, or while others do.
        co_await Until([] { return PointerSystem::IsEnabled() && !ChatBubble::IsAnybodyTalking(); });
        if (IsHeard()) {
            auto* bubble = chatBubbleTemplate.Instantiate<ChatBubble>(nullptr);
            // By the defaults 2 + 4 = 6 seconds, the shortest pause before this speaker's next
            // attempt.
            bubble->SpawnAnimationChatBubble(*this, lines, minSeconsToSpawnAChatBubble + minSeconsDelayAChatBubble);
        }
        co_await Seconds(Chance::Range(minSeconsDelayAChatBubble, maxSeconsDelayAChatBubble));
    }
}
