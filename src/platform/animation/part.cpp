#include "platform/animation/part.h"

#include <bit>

#include "platform/graphics/group.h"

namespace engine {

namespace {

constexpr uint16_t Bit(Channel channel) { return static_cast<uint16_t>(1u << static_cast<unsigned>(channel)); }
constexpr size_t At(Channel channel) { return static_cast<size_t>(channel); }

constexpr bool IsScale(Channel channel) { return channel == Channel::ScaleX || channel == Channel::ScaleY; }

template <class Work>
void ForEach(uint16_t channels, Work work) {
    for (unsigned left = channels; left != 0; left &= left - 1) work(static_cast<Channel>(std::countr_zero(left)));
}

}   // namespace

Node* Part::Find(Node& animator, const std::string& name) {
    if (name == ".") return &animator;
    Node* found = animator.Child(name);
    return found ? found : animator.FindBelow(name);
}

void Part::Bind(Node& animator) {
    Node* found = Find(animator, name);
    node = found;
    parent = found ? found->Parent() : nullptr;
    drawn = found ? found->Get<Group>() : nullptr;
    if (found && !drawn) drawn = found->Get<Visual>();
    sprite = found ? found->Get<Sprite>() : nullptr;
    area = found ? found->Get<Area>() : nullptr;
}

float Part::Read(Channel channel) const {
    if (!node) return 0;
    switch (channel) {
        case Channel::X: return Place().x;
        case Channel::Y: return Place().y;
        case Channel::Turn: return node->Turn();
        case Channel::ScaleX: return node->Scale().x;
        case Channel::ScaleY: return node->Scale().y;
        default: break;
    }
    if (!drawn) return 0;
    switch (channel) {
        case Channel::Red: return drawn->color.red;
        case Channel::Green: return drawn->color.green;
        case Channel::Blue: return drawn->color.blue;
        case Channel::Alpha: return drawn->alpha;
        default: return drawn->flash;
    }
}

// What a clip has to say to leave the part as it is.
float Part::Rest(Channel channel) {
    size_t at = At(channel);
    bool isRelative = channel < Channel::Red;
    float neutral = IsScale(channel) ? 1 : 0;
    if (!(held & Bit(channel))) {
        held |= Bit(channel);
        rest[at] = Read(channel);
        shown[at] = from[at] = isRelative ? neutral : rest[at];
    }
    return isRelative ? neutral : rest[at];
}

void Part::Move(Channel channel, float value) {
    float& sum = now[At(channel)];
    if (!(driven & Bit(channel)) || channel >= Channel::Red) sum = value;
    else if (IsScale(channel)) sum *= value;
    else sum += value;
    driven |= Bit(channel);
}

void Part::Write(float share) {
    if (held == 0 && heldSwitches == 0) return;
    ForEach(held, [&](Channel channel) {
        size_t at = At(channel);
        float goal = driven & Bit(channel) ? now[at] : Rest(channel);
        shown[at] = share < 1 ? Mix(from[at], goal, share) : goal;
    });
    if (IsThere()) Apply();
    if (share >= 1) held &= driven;
    if ((heldSwitches & Picture) && !(switched & Picture)) {
        if (sprite) sprite->SetPicture(restPicture);
        heldSwitches &= ~Picture;
    }
}

void Part::Apply() const {
    auto has = [&](Channel channel) { return (held & Bit(channel)) != 0; };
    auto sum = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[At(channel)] + shown[At(channel)];
    };
    auto product = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[At(channel)] * shown[At(channel)];
    };
    auto plain = [&](Channel channel, float& value) {
        if (has(channel)) value = shown[At(channel)];
    };
    // Places that stay the same are left alone: each change makes all below work out theirs again.
    Vec2 place = Place(), scale = node->Scale();
    float turn = node->Turn();
    sum(Channel::X, place.x);
    sum(Channel::Y, place.y);
    sum(Channel::Turn, turn);
    product(Channel::ScaleX, scale.x);
    product(Channel::ScaleY, scale.y);
    if (place != Place()) area ? area->SetShift(place) : node->SetPlace(place);
    if (turn != node->Turn()) node->SetTurn(turn);
    if (scale != node->Scale()) node->SetScale(scale);
    if (!drawn) return;
    plain(Channel::Red, drawn->color.red);
    plain(Channel::Green, drawn->color.green);
    plain(Channel::Blue, drawn->color.blue);
    plain(Channel::Alpha, drawn->alpha);
    plain(Channel::Flash, drawn->flash);
}

void Part::Show(const std::string& picture) {
    switched |= Picture;
    if (!sprite) return;
    if (!(heldSwitches & Picture)) restPicture = sprite->PictureName();
    heldSwitches |= Picture;
    if (sprite->PictureName() != picture) sprite->SetPicture(picture);
}

void Part::SetActive(bool value) {
    switched |= Active;
    if (!IsThere()) return;
    if (!(heldSwitches & Active)) restActive = node->IsActive();
    heldSwitches |= Active;
    node->SetActive(value);
}

void Part::RestoreActive() {
    if (!(heldSwitches & Active) || switched & Active) return;
    heldSwitches &= ~Active;
    if (IsThere()) node->SetActive(restActive);
}

}   // namespace engine
