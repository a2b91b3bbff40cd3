#pragma once

#include <string_view>

// What the game and its server say to each other word by word. Whatever stands on the other side of
// the wire includes this file too.
namespace heron::online_texts {

using Text = std::string_view;

// --- Everywhere ---

inline constexpr Text ListSeparator = "\x1f";  // between names, conditions, modes
inline constexpr Text LineSeparator = "\n";
inline constexpr Text FieldSeparator = "\t";
inline constexpr Text FlagSet = "1";
inline constexpr Text FlagClear = "0";
inline constexpr Text JapaneseTag = "ja";
inline constexpr Text EnglishTag = "en";
inline constexpr Text CompressedMark = "ZIP";  // in front of compressed files

// --- Places below the server's address ---

inline constexpr Text ServiceFolder = "mb/g";  // and the title's number; calls of this device
inline constexpr Text DesktopFolder = "dt/g";
inline constexpr Text AndroidFolder = "an/g";
inline constexpr Text AlternativeFolder = "x/";  // calls that hold AlternativeMark
inline constexpr Text AlternativeMark = "alt/";
inline constexpr Text DirectMark = "direct/";  // calls that begin so lie below the address itself
inline constexpr Text WebFolder = "web/";      // pages, and calls by their full address
inline constexpr Text FormFolder = "form/";
inline constexpr Text ReservedMark = "##";  // in no address

// --- The query. All of it travels hidden in one parameter, with digests behind it ---

inline constexpr Text Title = "&app=";
inline constexpr Text Client = "&cn=";
inline constexpr Text User = "&uc=";  // the user's code, which is secret
inline constexpr Text Bundle = "&bd=";
inline constexpr Text Hidden = "&qz=";
inline constexpr Text HiddenDigest = "&qd=";
inline constexpr Text BodyDigest = "&bm=";
inline constexpr Text Japanese = "&lj=";
inline constexpr Text CallCode = "&cc=";
inline constexpr Text Extra = "&ex=";
inline constexpr Text Mode = "m";
inline constexpr Text Kind = "k";

// --- Calls ---

inline constexpr Text LoginCall = "login";
inline constexpr Text CultureKey = "cu";
inline constexpr Text Fixed = "fx";
inline constexpr Text TimeCall = "time";
inline constexpr Text Closed = "closed";  // in a refusal: do not ask for the time again
inline constexpr Text VersionCall = "ver";
inline constexpr Text AppTableCall = "apptable";
inline constexpr Text Version = "v";
inline constexpr Text UploadAddressCall = "datacheck";
inline constexpr Text UploadCall = "data";
inline constexpr Text CountersCallA = "cnt1";
inline constexpr Text CountersCallB = "cnt2";
inline constexpr Text CounterList = "ct";
inline constexpr Text NoticeCall = "notice";
inline constexpr Text UserNumber = "un";
inline constexpr Text NoticeKey = "nk";
inline constexpr Text ReplayCall = "replay";

// --- Tables of rows: one row for each user and slot ---

inline constexpr Text RecordsCall = "records";
inline constexpr Text FirstWrite = "w1";
inline constexpr Text SecondWrite = "w2";
inline constexpr Text ReadMode = "r";
inline constexpr Text SearchMode = "s";
inline constexpr Text RankingMode = "k";
inline constexpr Text NumbersMode = "n";
inline constexpr Text Target = "tg";
inline constexpr Text Columns = "cl";
inline constexpr Text ConditionsKey = "cd";
inline constexpr Text Order = "or";
inline constexpr Text RangeColumn = "rc";
inline constexpr Text RangeLeast = "rn";
inline constexpr Text RangeMost = "rx";
inline constexpr Text Option = "op";
inline constexpr Text SearchModeKey = "mv";
inline constexpr Text PivotUser = "pu";
inline constexpr Text OrderColumn = "oc";
inline constexpr Text PivotValue = "pv";
inline constexpr Text RankingFlag = "fl";
inline constexpr Text RankColumn = "rank";
inline constexpr Text DefaultColumns = "grade\x1ft_shop\x1ft_player\x1flikes";
inline constexpr Text RankingRows = "7";
inline constexpr Text TextsCall = "texts";
inline constexpr Text TextsValue = "tv";

// How a column's name tells what it holds. Other columns hold numbers.
inline constexpr Text RecordTable = "shop";
inline constexpr Text TextColumns[] = {"name", "title", "comment", "note"};
inline constexpr Text NameSeparator = "_";
inline constexpr Text TextPrefix = "t";  // also with a number behind it
inline constexpr Text TextWord = "text";
inline constexpr Text BinaryPrefix = "b";
inline constexpr Text BinaryWord = "bin";
inline constexpr Text MessageTable = "message";
inline constexpr Text MessageColumn = "body";
inline constexpr Text NullWord = "\\N";
inline constexpr Text Operators[] = {"<=", ">=", "!=", "="};

// --- Reports and small questions ---

inline constexpr Text ReportCall = "report";
inline constexpr Text ReportQueued = "as";
inline constexpr Text ServiceCall = "svc";
inline constexpr Text Name = "n";
inline constexpr Text Index = "i";
inline constexpr Text CountCall = "count";
inline constexpr Text MessageCall = "message";
inline constexpr Text MessageTitle = "ti";
inline constexpr Text MessageNumber = "nb";

// --- Friends, letters, saved games on the move ---

inline constexpr Text FriendCall = "friend";
inline constexpr Text FriendRegister = "reg";
inline constexpr Text FriendList = "list";
inline constexpr Text FriendOwn = "own";
inline constexpr Text FriendFind = "find";
inline constexpr Text FriendAsk = "ask";
inline constexpr Text FriendAccept = "yes";
inline constexpr Text FriendRemove = "del";
inline constexpr Text FriendName = "nm";
inline constexpr Text FriendMinutes = "mi";
inline constexpr Text FriendId = "id";
inline constexpr Text FriendLimit = "lm";
inline constexpr Text PlacesToken = "{n}";  // in words of the server: how many friends one can have
inline constexpr Text EmptyToken = "{x}";   // and nothing at all
inline constexpr Text StagesCall = "stages";
inline constexpr Text GoodsCall = "goods";
inline constexpr Text ContentCall = "content";
inline constexpr Text OpenState = "open";  // of a letter that everybody can take
inline constexpr Text TransferCall = "transfer";

// How a letter's key is made: shop.58.view.yes. The server writes `cmd:` in place of a key before
// what is no letter.
inline constexpr Text KeySeparator = ".";
inline constexpr Text YesPiece = "yes";
inline constexpr Text MarkedPiece = "m-";
inline constexpr Text UnmarkedPiece = "n-";
inline constexpr Text CommandPiece = "cmd:";

// --- Other titles ---

inline constexpr Text CatalogCall = "catalog";
inline constexpr Text CatalogStamp = "cp";
inline constexpr Text IconCall = "icon";
inline constexpr Text FileName = "fn";

// --- Pages and start-up files ---

inline constexpr Text NewestVersion = "info/version";
inline constexpr Text ServerTimes = "info/times";
inline constexpr Text PackageFolder = "pack/";

// Why the server refuses.
enum Status {
    Malformed = 1,
    Impossible = 2,  // now and ever
    NotAllowed = 3,
    NotFound = 4,
    TryLater = 5,
    UnknownUser = 6,
};

}  // namespace heron::online_texts
