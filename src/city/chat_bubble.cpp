#include "city/chat_bubble.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/text/texts.h"
#include "engine/text/unicode.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"

REFLECTION_TYPE(ChatBubble, Component, body, chatBubbleLabel, textSpeed, lettersToShow)
REFLECTION_TYPE(TalkingDerav, Component, chatBubbleTemplate, offsetSpawn, placeTextKey, count,
                minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble, minSeconsDelayAChatBubble,
                maxSeconsDelayAChatBubble, earshot)

void ChatBubble::SpawnAnimationChatBubble(const std::vector<ChatBubbleData>& lines, float destroyTime) {
    auto& chosen = lines.at(size_t(Chance::Range(0, int(lines.size()))));
    auto line = Texts::Get("ChatBubbles", chosen.key + std::to_string(Chance::Range(1, chosen.count + 1)));
    latest = this;
    place = GetTransform().LocalPosition();
    Tween::Scale(body, 1, 1).From(0).Ease(Ease::InOutElastic);
    Tween::MoveLocalY(body, 0, 0.5f).From(-140).OnComplete(this, [this, line] { StartTask(Write(line)); });
    Sequence(this).Wait(destroyTime).Append(Tween::Scale(body, 0, 0.2f).Ease(Ease::InOutBack)).Call(this, [this] {
        GetObject().Destroy();
    });
}

void ChatBubble::LateUpdate() {
    auto* camera = Camera::Main();
    if (!camera) return;
    auto& own = GetTransform();
    vec3 home = GetObject().Parent()->GetTransform().ToWorld(place), right = camera->GetTransform().Right();
    vec2 seen = camera->ToScreen(home);
    if (seen.x < 0 || seen.x > Screen::Size().x) return GetObject().Destroy();           // the camera has moved on
    float unit = 1 / std::max(glm::distance(camera->ToScreen(home + right), seen), 1.f); // of the screen, in the world
    own.SetLocalScale(own.LocalScale() * (unit / glm::length(own.ToWorld(vec3(1, 0, 0)) - own.ToWorld(vec3(0)))));

    constexpr float margin = 24, buttons = 156; // along the right edge
    float half = GetObject().GetRect()->Size().x / 2;
    float free = std::clamp(seen.x, margin + half, Screen::Size().x - buttons - half);
    own.SetPosition(home + right * ((free - seen.x) * unit));
}

Task<> ChatBubble::Write(std::string line) {
    // Whole letters: what follows the first byte of one belongs to it.
    auto isInside = [&](size_t at) { return at < line.size() && IsInsideCharacter(line[at]); };
    for (size_t end = 0; end < line.size();) {
        for (int letter = 0; letter < lettersToShow && end < line.size(); letter++) do
                end++;
            while (isInside(end));
        chatBubbleLabel->text = line.substr(0, end);
        co_await Seconds(textSpeed);
    }
}

// Nor does anybody like half a sentence at the edge of the screen.
bool TalkingDerav::IsHeard() const {
    constexpr float halfABubble = 230, tooNear = 15; // its words would hide what the camera looks at
    auto* camera = Camera::Main();
    if (!camera) return false;
    float distance = glm::length(GetTransform().ToLocal(camera->GetTransform().Position()));
    if (distance < tooNear || distance >= earshot) return false;
    float place = camera->ToScreen(GetTransform().ToWorld(offsetSpawn)).x;
    return place > halfABubble && place < Screen::Size().x - halfABubble;
}

Task<> TalkingDerav::Talk() {
    std::vector<ChatBubbleData> lines{{"chat_bubble_gossip_", 7}};
    if (count > 0) lines.push_back({placeTextKey, count});
    while (true) {
        co_await Seconds(Chance::Range(minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble));
        // Nobody talks while a new building is admired, or while others do.
        co_await Until([] { return PointerSystem::IsEnabled() && !ChatBubble::IsAnybodyTalking(); });
        if (IsHeard()) {
            auto* bubble = chatBubbleTemplate.Instantiate(&GetObject())->Get<ChatBubble>();
            bubble->GetTransform().SetLocalPosition(offsetSpawn);
            bubble->SpawnAnimationChatBubble(lines, minSeconsToSpawnAChatBubble + minSeconsDelayAChatBubble);
        }
        co_await Seconds(Chance::Range(minSeconsDelayAChatBubble, maxSeconsDelayAChatBubble));
    }
}
