#include "game/simulation/script_command.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/values/keyed_table.h"
#include "game/characters/map/map_grid.h"
#include "game/characters/people.h"
#include "game/characters/rating.h"
#include "game/data/furniture_type.h"
#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/script_forms.h"
#include "game/data/shop_text.h"
#include "game/simulation/scripts.h"
#include "game/simulation/speech.h"

namespace heron {

namespace {

Account AccountOf(int32_t kind) {
    if (kind < 0 || kind >= AccountCount) {
        throw std::invalid_argument("there is no account " + std::to_string(kind));
    }
    return static_cast<Account>(kind);
}

bool OpenTalk(const ScriptCommand& command, MenuMode mode, std::vector<int32_t> about) {
    command.shop.notices.OpenNotice({.mode = mode,
                                     .about = std::move(about),
                                     .text = command.call.text,
                                     .subject = command.call.subject});
    return true;
}

// Everything behind the code is about the window.
bool OpenWindow(const ScriptCommand& command, MenuMode mode) {
    return OpenTalk(command, mode, {command.words.begin() + 1, command.words.end()});
}

// ---- Money, points, counters ----

// However much a script gives, nobody ever has more than a billion of anything.
int32_t Sum(int32_t value, int32_t more) {
    return static_cast<int32_t>(std::clamp<int64_t>(int64_t{value} + more, 0, 1000000000));
}

void Book(const ScriptCommand& command, int32_t amount, Account account) {
    if (amount < 0) {
        command.shop.accounts.Spend(-static_cast<int64_t>(amount), account);
    } else {
        command.shop.accounts.AddMoney(amount, account);
    }
}

bool BookMoney(const ScriptCommand& command) {
    Book(command, command.Get(1), AccountOf(command.Get(2, static_cast<int32_t>(Account::Other))));
    return false;
}

// What a month costs. Whether there was enough money is known only now.
bool BookAll(const ScriptCommand& command) {
    const Accounts& accounts = command.shop.accounts;
    int64_t costs = 0;
    for (size_t i = 1; i + 1 < command.words.size(); i += 2) {
        Book(command, command.Get(i), AccountOf(command.Get(i + 1)));
        costs -= command.Get(i);
    }
    const char* text = accounts.Money() < 0 ? "{0} for upkeep and wages. We are in debt."
                                            : "{0} for upkeep and wages.";
    command.shop.notices.ShowFloatingText(Notices::General,
                                          PackText(text, {accounts.FormatMoney(costs)}));
    return false;
}

bool GivePoints(const ScriptCommand& command) {
    command.shop.accounts.AddPoints(command.Get(1));
    return false;
}

bool SetFeatures(const ScriptCommand& command) {
    command.shop.events.SetFeature(command.Get(1));
    return false;
}

bool ClearFeatures(const ScriptCommand& command) {
    command.shop.events.ClearFeature(command.Get(1));
    return false;
}

bool GiveLand(const ScriptCommand& command) {
    command.shop.map.GiveLand(command.Get(1));
    return false;
}

bool AddCrowd(const ScriptCommand& command) {
    command.shop.rating.AddCrowd(command.Get(1));
    return false;
}

bool AddGuestsDrawn(const ScriptCommand& command) {
    command.shop.people.CountDrawn(command.Get(1));
    return false;
}

template <StateWord Word>
bool Count(const ScriptCommand& command) {
    command.shop.words.Add(Word, command.Get(1));
    return false;
}

bool RaiseLevelCap(const ScriptCommand& command) {
    constexpr int32_t Highest = 9;
    int32_t& cap = command.shop.words[StateWord::LevelCap];
    const int32_t before = cap;
    cap = std::min(Highest, Sum(cap, command.Get(1)));
    // People see levels counted from 1.
    command.shop.events.PostEvent(GameEvent::LevelCapRaised, JoinValues({std::to_string(before + 1),
                                                                         std::to_string(cap + 1)}));
    return false;
}

bool RememberEnd(const ScriptCommand& command) {
    command.index[IndexWord::EverFinished] = 1;
    return false;
}

// ---- Words and pictures ----

bool PostEvent(const ScriptCommand& command) {
    command.shop.events.PostEvent(command.Get(1), command.call.text, command.call.parameters);
    return false;
}

template <MenuMode Mode>
bool Show(const ScriptCommand& command) {
    return OpenWindow(command, Mode);
}

bool Teach(const ScriptCommand& command) {
    return !command.shop.events.HasFeature(HadShop) && OpenWindow(command, MenuMode::Conversation);
}

bool SayOwnLines(const ScriptCommand& command) {
    const RecordMessage* lines = Scripts::OwnLinesOf(command.shop.records, command.call.code);
    if (lines == nullptr || lines->IsEmpty()) {
        throw std::invalid_argument("the record has no lines of its own");
    }
    std::vector<int32_t> about = {OwnLines, command.call.code};
    about.insert(about.end(), command.words.begin() + 1, command.words.end());
    return OpenTalk(command, MenuMode::Conversation, std::move(about));
}

bool OfferHelp(const ScriptCommand& command) {
    const std::vector<CharacterId>& staff = command.employees.List();
    if (command.Get(1) == 1 && !staff.empty()) {
        const CharacterRecord& first = command.shop.records.characters[staff[0]];
        command.shop.notices.ShowFloatingText(Notices::General,
                                              PackText("{0} is ready to help.", {first.name}));
    }
    return false;
}

// ---- Goods, ingredients, things ----

bool UnlockIngredient(const ScriptCommand& command, IngredientId id) {
    command.shop.notices.OpenNotice({.mode = MenuMode::NewIngredient, .about = {id}});
    command.shop.keeper.SetState(command.shop.records.growth[id], GrowthRecord::Unlocked);
    return true;
}

// `quietly` says nothing when further pieces come.
bool GivePieces(const ScriptCommand& command, int32_t id, int32_t count, bool quietly) {
    FurnitureType& type = command.shop.records.Furniture(id);
    const bool isNew = type.state == FurnitureType::Locked;
    type.spareCount = Sum(type.spareCount, count);
    command.shop.keeper.SetState(type, FurnitureType::Unlocked);
    const bool tells = isNew || (type.HasFlag(FurnitureType::Counted) && !quietly);
    if (tells) {
        command.shop.notices.OpenNotice({.mode = MenuMode::NewThing, .about = {id, isNew ? 0 : 1}});
    }
    return tells;
}

bool GiveItem(const ScriptCommand& command) {
    ItemRecord& item = command.shop.records.items[command.Id<ItemRecord>()];
    const int32_t count = command.Get(2, 1);
    if (item.IsLocked()) {
        command.shop.keeper.Unlock(item);
    }
    const std::string number = std::to_string(count);
    if (command.Get(3) == 1) {
        command.shop.events.PostEvent(GameEvent::Present, JoinValues({item.name, number}));
    }
    if (item.kind == ItemRecord::Ingredient) {
        return UnlockIngredient(command, IngredientId::Of(item.givenId));
    }
    if (item.kind != ItemRecord::Furniture) {
        item.amount = Sum(item.amount, count);
    } else if (GivePieces(command, item.givenId, count, true)) {
        return true;  // its window tells all
    }
    if (command.Get(3) != 1) {
        command.shop.notices.ShowFloatingText(Notices::General,
                                              PackText("{0}: {1} more", {item.name, number}));
    }
    return false;
}

bool GiveIngredient(const ScriptCommand& command) {
    UnlockIngredient(command, command.Id<GrowthRecord>());
    return false;
}

bool GiveFurniture(const ScriptCommand& command) {
    return GivePieces(command, command.Get(1), command.Get(2, 1), command.Get(3) == 2);
}

bool GiveContainer(const ScriptCommand& command) {
    command.shop.notices.OpenNotice({.mode = MenuMode::NewContainer, .about = {command.Get(1)}});
    command.shop.keeper.SetState(command.shop.records.containers[command.Id<ContainerRecord>()],
                                 ContainerRecord::Unlocked);
    return false;
}

bool GiveDish(const ScriptCommand& command) {
    command.shop.dishes.Unlock(command.shop.records.arrangements[command.Get(1)],
                               command.Get(2, 1) == 1);
    return false;
}

bool AddPlace(const ScriptCommand& command) {
    const int32_t row = command.Get(2);
    if (row != 0 && row != 1) {
        throw std::invalid_argument("a container has no row " + std::to_string(row));
    }
    command.shop.records.containers[command.Id<ContainerRecord>()].AddPlace(row);
    return false;
}

bool AddHousePlaces(const ScriptCommand& command) {
    command.shop.dishes.AddHousePlaces(command.Get(1));
    return false;
}

bool BringToMarket(const ScriptCommand& command) {
    ItemRecord& item = command.shop.records.items[command.Id<ItemRecord>()];
    if (item.stock != -1) {
        item.stock = Sum(item.stock, command.Get(2));
    }
    if (item.IsLocked()) {
        command.shop.keeper.Unlock(item);
    }
    return false;
}

// ---- People ----

// A new guest comes at once, or in the morning when the shop is about to close.
bool WelcomePerson(const ScriptCommand& command) {
    constexpr int32_t Soon = 180;
    constexpr int32_t Morning = 11 * 3600;
    const GameCalendar& calendar = command.shop.calendar;
    const CharacterId id = command.Id<CharacterRecord>();
    CharacterRecord& record = command.shop.records.characters[id];
    command.shop.keeper.SetState(record, CharacterRecord::Here);
    if (!record.HasFlag(CharacterRecord::Guest)) {
        return false;
    }
    const int32_t hour = calendar.GetSeasonHour();
    const bool isOpen = hour >= 11 && hour <= 65;
    command.arrivals.Announce(
        id, isOpen ? (calendar.GetClockTime() + Soon) % GameCalendar::SecondsPerDay : Morning);
    command.shop.notices.OpenNotice({.mode = MenuMode::NewGuest, .about = {id}});
    return true;
}

bool BringBackLent(const ScriptCommand& command) {
    for (const CharacterId character : command.employees.Lent()) {
        const CharacterRecord& record = command.shop.records.characters[character];
        std::vector<int32_t> about = {character};
        about.insert(about.end(), record.skills.begin(), record.skills.end());
        about.push_back(record.wage);
        command.employees.BringBack(character);
        command.shop.notices.OpenNotice({.mode = MenuMode::StaffUp, .about = std::move(about)});
    }
    return false;
}

bool ShowApplicants(const ScriptCommand& command) {
    const bool isCampaign = ScriptKindOf(command.call.code) == ScriptKind::CampaignEnd;
    const int32_t more = isCampaign ? command.shop.random.NextInt(2) : 0;
    const std::vector<CharacterId> people =
        command.employees.PickCandidates(command.Get(1), command.Get(2) + more);
    if (people.empty()) {
        return false;
    }
    command.shop.notices.OpenNotice(
        {.mode = MenuMode::Applicants, .about = {people.begin(), people.end()}});
    return true;
}

bool TeachPartTimer(const ScriptCommand& command) {
    CharacterRecord& record = command.shop.records.characters[CharacterRecord::PartTimer];
    record.level = std::min(record.level + 1, 9);
    record.skills[CharacterRecord::Cooking] = command.Get(1);
    return false;
}

// ---- Campaigns ----

bool OfferCampaign(const ScriptCommand& command) {
    CampaignRecord& campaign = command.shop.records.campaigns[command.Id<CampaignRecord>()];
    if (campaign.state == CampaignRecord::Locked) {
        command.shop.keeper.Offer(campaign, command.Get(2, 1) == 1);
    }
    return false;
}

bool RestCampaign(const ScriptCommand& command) {
    CampaignRecord& campaign = command.shop.records.campaigns[command.Id<CampaignRecord>()];
    command.shop.keeper.SetState(campaign, CampaignRecord::Resting);
    campaign.ticksRested = 0;
    if (campaign.restWeeks == 0 && campaign.CanRunAgain()) {
        command.shop.keeper.SetState(campaign, CampaignRecord::Offered);
    }
    return false;
}

// Waiting is the business of whoever runs the whole script.
bool Nothing(const ScriptCommand&) {
    return false;
}

using Runner = bool (*)(const ScriptCommand&);

constexpr auto Commands = KeyedTable<Command::Code, Runner, Command::Count>({
    {Command::BookMoney, BookMoney},
    {Command::PostEvent, PostEvent},
    {Command::Talk, Show<MenuMode::Conversation>},
    {Command::ShowMessage, Show<MenuMode::Message>},
    {Command::ShowPages, Show<MenuMode::PagedText>},
    {Command::Wait, Nothing},
    {Command::ShowPictures, Show<MenuMode::PicturePages>},
    {Command::SetFeatures, SetFeatures},
    {Command::ClearFeatures, ClearFeatures},
    {Command::GiveItem, GiveItem},
    {Command::WelcomePerson, WelcomePerson},
    {Command::GiveIngredient, GiveIngredient},
    {Command::GiveFurniture, GiveFurniture},
    {Command::GiveContainer, GiveContainer},
    {Command::GiveLand, GiveLand},
    {Command::GiveDish, GiveDish},
    {Command::OfferCampaign, OfferCampaign},
    {Command::BringBackLent, BringBackLent},
    {Command::ShowApplicants, ShowApplicants},
    {Command::AddCrowd, AddCrowd},
    {Command::RaiseStaffLimit, Count<StateWord::StaffLimit>},
    {Command::RaiseLevelCap, RaiseLevelCap},
    {Command::BringToMarket, BringToMarket},
    {Command::WidenRestock, Count<StateWord::RestockSpread>},
    {Command::RaiseUnusedCountA, Count<StateWord::UnusedScriptCountA>},
    {Command::GivePoints, GivePoints},
    {Command::AddGuestsDrawn, AddGuestsDrawn},
    {Command::AddPlace, AddPlace},
    {Command::AddHousePlaces, AddHousePlaces},
    {Command::RaiseUnusedCountB, Count<StateWord::UnusedScriptCountB>},
    {Command::SayOwnLines, SayOwnLines},
    {Command::OfferHelp, OfferHelp},
    {Command::RestCampaign, RestCampaign},
    {Command::RememberEnd, RememberEnd},
    {Command::TeachPartTimer, TeachPartTimer},
    {Command::BookAll, BookAll},
    {Command::Teach, Teach},
});

}  // namespace

bool ScriptCommand::Run() const {
    return Commands.at(words.at(0))(*this);
}

}  // namespace heron
