#include "app/program.h"

int main(int count, char* arguments[]) { korvelt::runProgram({arguments + 1, arguments + count}); }
