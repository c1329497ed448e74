% run: /NAME=beam /STATUS=Old
% run: /NAME=beam /STATUS=new
FILE EXIT
% run: /NAME=beam
EXIT
% run: /PREFIX='no such folder/' /NAME=beam /STATUS=New
% run: /NAME=beam /FORCED-EXIT=ON
% run: /NAME= /COMMAND-FILE=study.cmd /FORCED-EXIT
% run:

beam
new
BOGUS
EXIT
