#include "app/registration.h"

#include "board/matching/convert_and_explode_command.h"
#include "board/matching/search_matches_command.h"

void registerBoardMatching() {
    registerCommand<PConvertAndExplodeCommand>(CommandTypes::P_CONVERT_AND_EXPLODE);
    registerCommand<SearchMatchesCommand>(CommandTypes::SEARCH_MATCHES);
}
